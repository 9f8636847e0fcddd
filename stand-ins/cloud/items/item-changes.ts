import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import { species } from '../../demo/catalogue/species';
import { refuse } from '../refusal';
import type { Call } from '../route';
import type { CloudStore } from '../store/cloud-store';
import type { StoredItem } from '../store/state';
import { deploymentsOf, isAtLeast, requireItem, roleOf, shareOf } from './access';
import { checkDeployment, storeDeployment } from './deployments';
import { membersOf, passRolesOn, removeShare, revokeMember } from './sharing';

const commonFields = ['name', 'description'] as const;
const animalFields = [
  ...commonFields,
  'animalSex',
  'animalSpeciesId',
  'dateOfBirth',
  'dateOfDeath',
  'deathComment',
] as const;

/** Tells the clients that they have to fetch the device's parameters again. */
export function touch({ record }: StoredItem): void {
  record.updateTs = new Date().toISOString();
}

function checkMembers(call: Call, kind: ItemTarget, ids: number[], known: number[] = []): void {
  const memberKind = ItemHelpGeneric.toMember(kind);
  if (!memberKind) return;
  for (const id of ids) if (!known.includes(id)) requireItem(call, memberKind, id);
}

function checkSpecies({ animalSpeciesId }: NewItemDto): void {
  if (animalSpeciesId != null && !species.some(({ id }) => id === animalSpeciesId))
    refuse(400, 'This species is unknown.');
}

/** What leaves a group leaves the group's other users too, unless they are to keep it. */
function revokeMembers(call: Call, group: StoredItem, members: StoredItem[]): void {
  if (!call.flag('removeAccess', true)) return;
  const others = group.shares.filter(({ email }) => email !== call.email);
  for (const member of members) for (const { email } of others) revokeMember(call, member, email);
}

function setMembers(call: Call, kind: ItemTarget, group: StoredItem, ids: number[]): void {
  const before = membersOf(call.store, kind, group);
  group.record.membersIds = [...new Set(ids)];
  const after = membersOf(call.store, kind, group);
  for (const member of after) if (!before.includes(member)) passRolesOn(call, group, member);
  revokeMembers(
    call,
    group,
    before.filter((member) => !after.includes(member)),
  );
  // A group goes with its last member.
  if (before.length > 0 && after.length === 0) destroyItem(call.store, kind, group.record.id);
}

/** A group that is shared holds only members that the caller manages. With another one, it stays as it was. */
function mayChange(call: Call, kind: ItemTarget, item: StoredItem, { membersIds }: NewItemDto): boolean {
  if (!isAtLeast(shareOf(item, call.email)?.role, 'DATA_MANAGER')) return false;
  const memberKind = ItemHelpGeneric.toMember(kind);
  if (!memberKind || item.shares.length === 1) return true;
  return (membersIds ?? []).every((id) => isAtLeast(roleOf(call, memberKind, id), 'DATA_MANAGER'));
}

/** A collar has one place for a drop-off of each type, so the one that was there comes off. */
function attach({ store }: Call, { record }: StoredItem, collarId: number | undefined): void {
  const sameType = store.items('dropOff').filter((other) => other.record.type === record.type);
  for (const other of sameType) if (other.record.collarId === collarId) other.record.collarId = undefined;
  record.collarId = collarId;
}

function applyChanges(call: Call, kind: ItemTarget, item: StoredItem, changes: NewItemDto): void {
  const share = shareOf(item, call.email);
  if (share) Object.assign(share, { label: changes.label, colorRgbCode: changes.colorRgbCode ?? share.colorRgbCode });
  // Readers keep notes and a colour of their own, and change nothing else.
  if (!mayChange(call, kind, item, changes)) return;

  for (const field of kind === 'animal' ? animalFields : commonFields) {
    Object.assign(item.record, { [field]: changes[field] ?? undefined });
  }
  if (kind === 'animal') item.record.updateTimestamp = new Date().toISOString();
  if (kind === 'dropOff') attach(call, item, changes.collarId ?? undefined);
  if (ItemHelpGeneric.isDevice(kind)) touch(item);
  if (ItemHelpGeneric.isGroup(kind)) setMembers(call, kind, item, changes.membersIds ?? item.record.membersIds ?? []);
}

export function updateItem(call: Call, kind: ItemTarget): StoredItem {
  const item = requireItem(call, kind, call.id);
  const changes = call.body<AnyItemDto>();
  // An animal may have a species that customers are not offered.
  if (changes.animalSpeciesId !== item.record.animalSpeciesId) checkSpecies(changes);
  checkMembers(call, kind, changes.membersIds ?? [], item.record.membersIds);
  if (kind === 'dropOff' && (changes.collarId ?? undefined) !== item.record.collarId) {
    requireItem(call, kind, call.id, 'DEVICE_MANAGER');
    for (const id of [item.record.collarId, changes.collarId])
      if (id) requireItem(call, 'collar', id, 'DEVICE_MANAGER');
  }
  applyChanges(call, kind, item, changes);
  return item;
}

/** Creates an animal, whose data its creator manages, or a group, which the creator owns. */
export function createItem(call: Call, kind: ItemTarget): StoredItem {
  const { store } = call;
  const given = call.body<NewItemDto>();
  const deployments = kind === 'animal' ? (given.deployments ?? []) : [];
  if (!given.name) refuse(400, 'A name is required.');
  checkSpecies(given);
  checkMembers(call, kind, given.membersIds ?? []);
  for (const deployment of deployments) checkDeployment(call, { ...deployment, id: 0, animalId: 0 });

  const role = kind === 'animal' ? 'DATA_MANAGER' : 'OWNER';
  const item = store.addItem(kind, { id: store.nextId() }, [{ email: call.email, role }]);
  applyChanges(call, kind, item, given);
  item.record.creationTimestamp = item.record.updateTimestamp;
  for (const deployment of deployments) {
    storeDeployment(store, { ...deployment, id: store.nextId(), animalId: item.record.id });
    if (call.flag('applyCollarRoles')) passRolesOn(call, requireItem(call, 'collar', deployment.collarId), item);
  }
  return item;
}

function leaveGroups(
  store: CloudStore,
  kind: ItemTarget,
  id: number,
  isAffected: (group: StoredItem) => boolean,
): void {
  const groupKind = ItemHelpGeneric.toGroup(kind);
  for (const { record } of groupKind ? store.items(groupKind).filter(isAffected) : []) {
    record.membersIds = record.membersIds?.filter((member) => member !== id);
  }
}

export function destroyItem(store: CloudStore, kind: ItemTarget, id: number): void {
  const { state } = store;
  delete state.items[kind][id];
  leaveGroups(store, kind, id, () => true);
  if (kind === 'animal') state.deployments = state.deployments.filter(({ animalId }) => animalId !== id);
}

/** An animal's manager deletes it. A reader removes the deployments of their own collars, and the animal with the last. */
function deleteAnimals(call: Call, ids: number[]): void {
  const { store } = call;
  const manages = (kind: ItemTarget, id: number) => isAtLeast(roleOf(call, kind, id), 'DATA_MANAGER');
  const removed = ids.flatMap((id) => {
    const deployments = deploymentsOf(store, 'animal', id);
    if (manages('animal', id)) return deployments;
    const own = deployments.filter(({ collarId }) => manages('collar', collarId));
    return own.length > 0 ? own : refuse(403, `You need the role DATA_MANAGER on animal ${id} or on its collar.`);
  });
  store.state.deployments = store.state.deployments.filter((deployment) => !removed.includes(deployment));
  for (const id of ids) {
    if (deploymentsOf(store, 'animal', id).length === 0) destroyItem(store, 'animal', id);
  }
}

/** An owner deletes a group for everybody. Any other group, and a device, only leaves the caller's account. */
export function deleteItems(call: Call, kind: ItemTarget, ids: number[]): void {
  const items = ids.map((id) => requireItem(call, kind, id));
  if (kind === 'animal') return deleteAnimals(call, ids);
  for (const item of items) {
    const { id } = item.record;
    if (!ItemHelpGeneric.isDevice(kind) && roleOf(call, kind, id) === 'OWNER') {
      revokeMembers(call, item, membersOf(call.store, kind, item));
      destroyItem(call.store, kind, id);
    } else {
      removeShare(item, call.email);
      leaveGroups(call.store, kind, id, (group) => shareOf(group, call.email)?.role === 'OWNER');
    }
  }
}
