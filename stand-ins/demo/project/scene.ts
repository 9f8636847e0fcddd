import type { ShareRole } from '#common/records/enumerations/item';
import type { CloudStore } from '../../cloud/store/cloud-store';
import type { Account, StoredShare } from '../../cloud/store/state';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '../accounts';
import type { HerdEntry } from './herd';

/** What the steps that build a project share. */
export interface Scene {
  store: CloudStore;
  now: number;
  demo: Account;
  herd: HerdEntry[];
  /** No event is older than so many days. */
  historyDays: number;
}

export type Period = Pick<Scene, 'now' | 'historyDays'>;

export function sharesFor([demo, colleague]: [ShareRole?, ShareRole?] = ['OWNER']): StoredShare[] {
  return [
    ...(demo ? [{ email: DEMO_EMAIL, role: demo }] : []),
    ...(colleague ? [{ email: COLLEAGUE_EMAIL, role: colleague }] : []),
  ];
}
