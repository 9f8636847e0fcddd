import type { Migration } from './migration';
import { tarvolaMigration } from './registry';
import type { DatabaseKind } from './schema/dialect';

export class MigrationService {
  /** The series of one kind of database, in registry order. */
  static get(kind: DatabaseKind): Migration[] {
    // Step names spell the kind with a capital, so its first letter is left out of the comparison.
    return tarvolaMigration.filter(({ name }) => name.includes(kind.slice(1)));
  }
}
