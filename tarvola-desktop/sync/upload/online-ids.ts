import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import { rewriteMembers } from '#desktop/database/entities/uploads/edited-record';
import type { CommandQueueEntry, UploadQueueEntry } from '#desktop/database/entities/uploads/upload-queue-entry';

/** The entries that can refer to something made offline. */
export type ActionEntry = Exclude<UploadQueueEntry, CommandQueueEntry>;

type Renumber = (id: number) => number;

function applyOnlineId(entry: ActionEntry, kind: IdMapping['kind'], renumber: Renumber): void {
  if (kind === (entry.class === 'DeploymentUpload' ? 'deployment' : entry.target.target)) {
    entry.id = renumber(entry.id);
    if ('dto' in entry && entry.dto) entry.dto.id = renumber(entry.dto.id);
  }
  if (kind === 'deployment' && entry.class === 'ItemUpload') {
    for (const deployment of entry.dto?.deployments ?? []) deployment.id = renumber(deployment.id);
  }
}

function applyAnimalId(entry: ActionEntry, renumber: Renumber): void {
  if (entry.class === 'ShareUpload' || !entry.dto) return;
  if (entry.class === 'DeploymentUpload') {
    entry.dto.animalId = renumber(entry.dto.animalId);
  } else if (entry.target.target === 'animalGroup') {
    rewriteMembers(entry.dto, (ids) => ids.map(renumber));
  } else {
    for (const deployment of entry.dto.deployments ?? []) deployment.animalId = renumber(deployment.animalId);
  }
}

/**
 * Rewrites the waiting entries in place and answers those that changed. Unless the mapping is one-way, the two ids trade
 * places: an entry that holds the cloud's new id already means something else made offline, not to be mixed up with this.
 */
export function onlineId(waiting: UploadQueueEntry[], mapping: IdMapping): ActionEntry[] {
  const trades = new Map([
    [mapping.offlineId, mapping.onlineId],
    ...(mapping.isOneWay ? [] : [[mapping.onlineId, mapping.offlineId] as const]),
  ]);
  const changed = new Set<ActionEntry>();
  for (const entry of waiting) {
    if (!('channel' in entry)) continue;
    const renumber: Renumber = (id) => {
      if (trades.has(id)) changed.add(entry);
      return trades.get(id) ?? id;
    };
    applyOnlineId(entry, mapping.kind, renumber);
    if (mapping.kind === 'animal') applyAnimalId(entry, renumber);
  }
  return [...changed];
}
