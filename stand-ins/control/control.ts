import type { CommandState } from '#common/records/enumerations/command';
import type { EventType } from '#common/records/enumerations/event';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { AnyItemDto } from '#common/records/items/any-item';
import { findAccount, hashPassword } from '../cloud/account/accounts';
import { moveCommand, pendingStates } from '../cloud/commands/command-progress';
import type { EmptyForm, EmptyMembers } from '../cloud/empty-members';
import { touch } from '../cloud/items/item-changes';
import { refuse } from '../cloud/refusal';
import { unsubscribeToken, type UnsubscribeClaims } from '../cloud/services/notification-routes';
import type { CloudStore } from '../cloud/store/cloud-store';
import type { StoredShare, TokenSettings } from '../cloud/store/state';
import { type BulkCollars, type BulkPositions, seedCollars, seedPositions } from '../demo/bulk';
import { loadProject } from '../demo/project/load-project';
import type { ProjectName } from '../demo/project/project-sizes';
import type { PublishedUpdate, UpdateFeed } from '../updates/update-feed';
import type { Fault, Traffic } from './traffic';

/** How tests steer the stand-ins. Each action takes at most one argument, and is also `POST /control/<action>`. */
export function createControl(store: CloudStore, traffic: Traffic, feed: UpdateFeed, emptyMembers: EmptyMembers) {
  /** Makes an action keep what it changes. */
  const saving =
    <Arguments extends unknown[], Result>(action: (...values: Arguments) => Result) =>
    (...values: Arguments): Result => {
      const result = action(...values);
      store.save();
      return result;
    };

  return {
    addFault: (fault: Fault) => traffic.addFault(fault),
    clearFaults: () => traffic.clearFaults(),
    writeEmptyMembersAs: (form: EmptyForm) => void (emptyMembers.form = form),

    publishUpdate: (update: PublishedUpdate) => void (feed.published = update),

    /** The requests so far, oldest first; with a regular expression, those whose path it matches. */
    requests: (path = '') => traffic.requests.filter((request) => new RegExp(path).test(request.path)),
    clearRequests(): void {
      traffic.requests = [];
    },

    setPassword: saving(({ email, password }: { email: string; password: string }) => {
      const account = findAccount(store.state, email) ?? refuse(404, `There is no account ${email}.`);
      account.passwordHash = hashPassword(password);
    }),

    /** The access tokens given out so far are refused from now on; with "all", the refresh tokens too. */
    expireTokens: saving((which: 'access' | 'all' = 'access') => {
      store.state.tokens.generation.access++;
      if (which === 'all') store.state.tokens.generation.refresh++;
    }),
    /** ArcGIS refuses the tokens given out so far; the cloud hands out fresh ones. */
    expireArcGisTokens: saving(() => {
      for (const { esriSession } of Object.values(store.state.accounts)) {
        if (esriSession) esriSession.expiresAt = new Date(0).toISOString();
      }
    }),
    setTokenLifetimes: saving((seconds: Partial<TokenSettings['lifetimeSeconds']>) => {
      Object.assign(store.state.tokens.lifetimeSeconds, seconds);
    }),

    /** Back to a fresh project, without faults or recorded requests. */
    reset(project: ProjectName): void {
      traffic.clearFaults();
      traffic.requests = [];
      emptyMembers.reset();
      feed.published = undefined;
      loadProject(store, project);
    },

    seedCollars: saving((collars: BulkCollars) => seedCollars(store, collars)),
    seedPositions: (positions: BulkPositions) => seedPositions(store, positions),
    addEvents: ({ type, events }: { type: EventType; events: AnyEventDto[] }) => store.events.add(type, events),

    /** Changes the given fields of an item, or creates it. `shares` replaces all of its shares. */
    putItem: saving(({ kind, record, shares }: { kind: ItemTarget; record: AnyItemDto; shares?: StoredShare[] }) => {
      const item = store.item(kind, record.id) ?? store.addItem(kind, { id: record.id }, []);
      touch(item);
      Object.assign(item.record, record);
      // Users change theirs. A caller may use the same ones for several items.
      item.shares = structuredClone(shares) ?? item.shares;
    }),

    /** Moves every pending remote command to the state. */
    moveCommands: saving((state: CommandState) => {
      for (const command of store.state.commands) {
        if (!pendingStates.includes(command.record.commandState)) continue;
        delete command.queuedAt;
        moveCommand(store, command, state);
      }
    }),

    bumpParameterListVersion: saving(() => ++store.state.parameterListVersion),
    unsubscribeToken: (claims: UnsubscribeClaims) => unsubscribeToken(store.state, claims),
    letters: () => store.state.letters,
    state: () => store.state,
  };
}

export type Control = ReturnType<typeof createControl>;
