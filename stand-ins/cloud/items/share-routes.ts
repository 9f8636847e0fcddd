/*
 * Serves the sharing of items, with the same set of routes for each kind of item. Granting and
 * revoking work in two phases: a plan checks the caller's rights and refuses by throwing, and only
 * the step that it returns changes the store. Requests for a role are kept on the item they
 * concern, until a role is given or the request is denied or withdrawn. Passing the ownership is a
 * separate path, because the plans refuse to change an owner's share.
 */
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { PermissionRequestDto, RequestedShareDto, ShareDto } from '#common/records/items/share';
import { toEmail } from '../account/accounts';
import { refuse } from '../refusal';
import { type Call, ID, type Route } from '../route';
import type { StoredItem } from '../store/state';
import { isAtLeast, requireItem, shareOf, toRole } from './access';
import { pathWords } from './item-kinds';
import { viewItem } from './item-view';
import { membersOf, passRolesOn, removeShare, revokeMember, setRole } from './sharing';

/** Checks a change to the shares of one item and answers the step that makes it. */
type Plan = (call: Call, kind: ItemTarget, id: number, shares: ShareDto[]) => () => void;

/**
 * A user without a share passes, as there is no role to outrank. An owner's share is refused for
 * every caller, the owner included. For other roles an equal rank is enough, so two data managers
 * may change each other's shares.
 */
function checkOutranks(call: Call, item: StoredItem, email: string): void {
  const role = shareOf(item, email)?.role;
  if (role === 'OWNER') refuse(403, 'The share of the owner changes only by passing the ownership.');
  if (role && !isAtLeast(shareOf(item, call.email)?.role, role)) refuse(403, `The role of ${email} is above yours.`);
}

const grant: Plan = (call, kind, id, given) => {
  const item = requireItem(call, kind, id, 'DATA_MANAGER');
  // Entries that repeat the stored role are dropped before the checks. A client can therefore send
  // back the full list, owner included, and only real changes are judged.
  const shares = given
    .map(({ email, role }) => ({ email: toEmail(email), role: toRole(role) }))
    .filter(({ email, role }) => shareOf(item, email)?.role !== role);
  for (const { email, role } of shares) {
    // The caller needs at least the role being given, so nobody hands out more than they hold.
    requireItem(call, kind, id, role);
    checkOutranks(call, item, email);
  }
  return () => {
    for (const { email, role } of shares) setRole(item, email, role);
    // This follows the new roles because passRolesOn reads the group's shares as they are now. It
    // covers all users of the group, not just those in the request.
    for (const member of membersOf(call.store, kind, item)) passRolesOn(call, item, member);
  };
};

const revoke: Plan = (call, kind, id, given) => {
  const emails = given.map(({ email }) => toEmail(email));
  // Leaving an item oneself takes only READER; one other address in the list raises the demand to
  // DATA_MANAGER.
  const item = requireItem(call, kind, id, emails.every((email) => email === call.email) ? 'READER' : 'DATA_MANAGER');
  for (const email of emails) checkOutranks(call, item, email);
  // An absent removeAccess counts as true. With false, the users lose the group but keep their
  // roles on its members.
  const members = call.flag('removeAccess', true) ? membersOf(call.store, kind, item) : [];
  return () => {
    for (const email of emails) {
      removeShare(item, email);
      // Members on which the user is the owner or outranks the caller are skipped silently, so
      // they do not make the request fail.
      for (const member of members) revokeMember(call, member, email);
    }
  };
};

const sharesOf = (item: StoredItem): ShareDto[] => item.shares.map(({ email, role }) => ({ email, role }));

function changeMany(call: Call, kind: ItemTarget, plan: Plan): void {
  const sharesById = Object.entries(call.body<Record<string, ShareDto[]>>());
  // The map finishes every plan before the first step runs, so a refusal for one item leaves all
  // of them unchanged. It also means that each plan judges the state from before the request.
  for (const step of sharesById.map(([id, shares]) => plan(call, kind, Number(id), shares))) step();
}

function myRequests({ store, email }: Call, kind: ItemTarget): RequestedShareDto[] {
  return store.items(kind).flatMap(({ requests }) => requests.filter((request) => request.email === email));
}

function dropRequest(item: StoredItem | undefined, email?: string): void {
  if (item) item.requests = item.requests.filter((request) => request.email !== email);
}

function requestPermission(call: Call, kind: ItemTarget): RequestedShareDto[] {
  // All items are looked up before the loop stores anything, so one unknown id refuses the whole
  // list without leaving some requests behind.
  const wishes = call.list<PermissionRequestDto>().map(({ id, role }) => ({
    item: call.store.item(kind, id) ?? refuse(404, `The ${kind} ${id} was not found.`),
    request: { deviceId: id, email: call.email, requestedRole: toRole(role ?? 'DATA_MANAGER') },
  }));
  for (const { item, request } of wishes) {
    // An earlier request of the same user is replaced, which keeps one per user and item. If the
    // list names an item twice, the later role stays.
    dropRequest(item, call.email);
    item.requests.push(request);
  }
  return wishes.map(({ request }) => request);
}

/** Answers the requests for these items that are still open. */
function deny(call: Call, kind: ItemTarget): RequestedShareDto[] {
  const requests = call.list<RequestedShareDto>();
  const items = requests.map(({ deviceId }) => requireItem(call, kind, deviceId, 'DATA_MANAGER'));
  items.forEach((item, index) => dropRequest(item, requests[index].email));
  // Several denied requests may concern one item; the set keeps its remaining requests from being
  // listed more than once.
  return [...new Set(items)].flatMap((item) => item.requests);
}

function withdraw(call: Call, kind: ItemTarget): RequestedShareDto[] {
  const requests = call.list<RequestedShareDto>();
  // The caller's own address is used, not the one in the body, so nobody withdraws another user's
  // request. Unknown items are passed over.
  for (const { deviceId } of requests) dropRequest(call.store.item(kind, deviceId), call.email);
  return requests;
}

function passOwnership(call: Call, kind: ItemTarget) {
  const item = requireItem(call, kind, Number(call.query('id')), 'OWNER');
  const newOwner = toEmail(call.text);
  const keptRole = call.request.query('newSelfRole');
  if (newOwner === call.email) refuse(400, 'You are the owner already.');
  // Without newSelfRole the former owner loses the share; with READER they stay on as a reader.
  // Giving the new owner the role also clears that user's open request.
  if (keptRole) setRole(item, call.email, toRole(keptRole));
  else removeShare(item, call.email);
  setRole(item, newOwner, 'OWNER');
  return viewItem(call, kind, item);
}

function routesOfKind(kind: ItemTarget): Route[] {
  const base = `/user/${pathWords[kind]}`;
  const grantOne = (call: Call) => {
    const item = requireItem(call, kind, call.id);
    grant(call, kind, call.id, call.list())();
    return sharesOf(item);
  };
  return [
    ['GET', `${base}/${ID}/shares`, (call) => sharesOf(requireItem(call, kind, call.id))],
    ['POST', `${base}/${ID}/shares`, grantOne],
    ['PUT', `${base}/${ID}/shares`, grantOne],
    ['POST', `${base}/${ID}/shares/delete`, (call) => revoke(call, kind, call.id, call.list())()],
    ['POST', `${base}/shares`, (call) => changeMany(call, kind, grant)],
    ['POST', `${base}/shares/delete`, (call) => changeMany(call, kind, revoke)],
    ['GET', `${base}/shares/requests`, (call) => myRequests(call, kind)],
    ['POST', `${base}/shares/requests/deny`, (call) => deny(call, kind)],
    ['POST', `${base}/shares/requests/withdraw`, (call) => withdraw(call, kind)],
    ['POST', `${base}/send-permission-request`, (call) => requestPermission(call, kind)],
    ['POST', `${base}/pass-ownership`, (call) => passOwnership(call, kind)],
  ];
}

export const shareRoutes: Route[] = ItemHelpGeneric.all().flatMap(routesOfKind);
