import type { ItemTarget, ShareRole } from '#common/records/enumerations/item';
import type { DeploymentDto } from '#common/records/items/deployment';
import { refuse } from '../refusal';
import type { Call } from '../route';
import type { CloudStore } from '../store/cloud-store';
import type { StoredItem, StoredShare } from '../store/state';

const rolesByRank: (ShareRole | undefined)[] = [undefined, 'READER', 'DATA_MANAGER', 'DEVICE_MANAGER', 'OWNER'];

export function isAtLeast(role: ShareRole | undefined, least: ShareRole): boolean {
  return rolesByRank.indexOf(role) >= rolesByRank.indexOf(least);
}

export function toRole(text: unknown): ShareRole {
  return rolesByRank.find((role) => role === text) ?? refuse(400, `There is no role '${text}'.`);
}

export function shareOf(item: StoredItem | undefined, email: string): StoredShare | undefined {
  return item?.shares.find((share) => share.email === email);
}

export function deploymentsOf({ state }: CloudStore, kind: ItemTarget, id: number): DeploymentDto[] {
  return state.deployments.filter((deployment) => deployment[kind === 'animal' ? 'animalId' : 'collarId'] === id);
}

/** Whoever holds a collar may also read the animals that it was deployed on. */
export function roleOf({ store, email }: Call, kind: ItemTarget, id: number): ShareRole | undefined {
  const role = shareOf(store.item(kind, id), email)?.role;
  if (role || kind !== 'animal') return role;
  const collars = deploymentsOf(store, kind, id).map(({ collarId }) => store.item('collar', collarId));
  return collars.some((collar) => shareOf(collar, email)) ? 'READER' : undefined;
}

export function visibleItems(call: Call, kind: ItemTarget): StoredItem[] {
  return call.store.items(kind).filter(({ record }) => roleOf(call, kind, record.id));
}

export function requireItem(call: Call, kind: ItemTarget, id: number, least: ShareRole = 'READER'): StoredItem {
  const item = call.store.item(kind, id) ?? refuse(404, `The ${kind} ${id} was not found.`);
  if (!isAtLeast(roleOf(call, kind, id), least)) refuse(403, `You need the role ${least} on ${kind} ${id}.`);
  return item;
}
