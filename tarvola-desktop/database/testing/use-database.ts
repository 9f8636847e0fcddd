import { beforeEach, describe } from 'vitest';
import type { DatabaseKind } from '#desktop/migrations/schema/dialect';
import type { TestHome } from '#desktop/support/testing/test-home';
import { useTestHome } from '#desktop/support/testing/use-test-home';
import { databaseKinds, openTestDatabase } from './test-database';

/** Gives every test of the suite a fresh home and an empty database of the kind as its main store. */
export function useDatabase(kind: DatabaseKind = 'sqlite'): TestHome {
  const home = useTestHome();
  beforeEach(() => openTestDatabase(home, kind));
  return home;
}

/** Runs a suite once on SQLite and once on PostgreSQL. */
export function describeOnBoth(name: string, suite: (home: TestHome, kind: DatabaseKind) => void): void {
  describe.each(databaseKinds)(`${name} on %s`, (kind) => suite(useDatabase(kind), kind));
}
