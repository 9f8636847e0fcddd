/*
 * Creates accounts and finds them again by e-mail address or by login. The lookups trim and
 * lower-case what they are given but compare it with the stored address as it stands, so an
 * address has to go through toEmail before addAccount stores it.
 */
import bcrypt from 'bcrypt';
import type { FilterPage, StoredFilterDto } from '#common/records/account/stored-filter';
import type { UserDto } from '#common/records/account/user';
import { refuse } from '../refusal';
import type { CloudStore } from '../store/cloud-store';
import type { Account, CloudState } from '../store/state';

/** The lowest cost, because every test creates the accounts anew. */
const HASH_COST = 4;

/** In the order in which the dashboard colours its counts: the last three green, amber and red. */
const defaultFilters: [FilterPage, string, StoredFilterDto['filter']][] = [
  ['COLLARS', 'All', {}],
  ['COLLARS', 'Deployed', { 'Deployed Only': true }],
  ['COLLARS', 'Alive', { 'Mortality Status': ['Alive'] }],
  ['COLLARS', 'No Status', { 'Mortality Status': ['N/A', ''] }],
  ['COLLARS', 'Mortality', { 'Mortality Status': ['Dead'] }],
  ['ANIMALS', 'All', {}],
  ['ANIMALS', 'Collared', { 'Collar Attached': true }],
  ['ANIMALS', 'Alive', { 'Mortality Status': ['Alive'] }],
  ['ANIMALS', 'No Status', { 'Mortality Status': ['N/A', ''] }],
  ['ANIMALS', 'Mortality', { 'Mortality Status': ['Dead'] }],
];

export function toEmail(text: unknown): string {
  const email = String(text).trim().toLowerCase();
  return /^[^\s@]+@[^\s@]+$/.test(email) ? email : refuse(400, `'${email}' is not an e-mail address.`);
}

export function findAccount(state: CloudState, email = ''): Account | undefined {
  return state.accounts.find(({ user }) => user.email === email.trim().toLowerCase());
}

export const hashPassword = (password: string) => bcrypt.hashSync(password, HASH_COST);

/**
 * An unknown address and a wrong password both give undefined, so the caller cannot tell them
 * apart. The password has a default because bcrypt throws when it gets undefined.
 */
export function accountOfLogin(state: CloudState, email?: string, password = ''): Account | undefined {
  const account = findAccount(state, email);
  return account && bcrypt.compareSync(password, account.passwordHash) ? account : undefined;
}

/**
 * Does not look for an existing account with the same address; the caller has to do that first.
 * The id stands after the spread user, so one that comes with the user is ignored.
 */
export function addAccount(store: CloudStore, user: UserDto, password: string): Account {
  const id = store.nextId();
  const account: Account = {
    user: { newsletter: false, ignoreNotificationLimit: false, ...user, id },
    passwordHash: hashPassword(password),
    preferences: { id },
    selection: { selectedTreeviewNodes: [] },
    filters: defaultFilters.map(([filterPage, name, filter]) => {
      // Each account gets its own copies under fresh ids. The defaultFilter mark is what makes the
      // filter routes refuse to edit or remove them.
      return { id: store.nextId(), filterPage, name, filter, defaultFilter: true, showOnDashboard: true };
    }),
    apiKeys: [],
    addresses: [],
    movebank: { deviceList: [] },
  };
  store.state.accounts.push(account);
  return account;
}
