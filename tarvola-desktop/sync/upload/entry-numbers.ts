import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { Edit } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import { itemIdOf } from '#desktop/database/help/item-id';
import { type ActionEntry, isAbout, kindOf, type Subject } from './entry-subjects';

/** What a queued record consists of, as far as it holds numbers of animals. */
type Part = Pick<AnyItemDto, 'membersIds'> & Pick<Edit, 'animalId' | 'addedMembers' | 'removedMembers'>;

const copyOf = <Entry extends ActionEntry>(entry: Entry): Entry =>
  'dto' in entry ? { ...entry, dto: structuredClone(entry.dto) } : { ...entry };

function partsOf(entry: ActionEntry): { record?: Part; edit?: Part; deployments: Part[] } {
  if (entry.class === 'ShareUpload' || !entry.dto) return { deployments: [] };
  const { dto } = entry;
  return { record: dto, edit: dto.edit, deployments: ('deployments' in dto && dto.deployments) || [] };
}

const memberKindOf = (entry: ActionEntry) =>
  entry.class === 'ItemUpload' ? ItemHelpGeneric.toMember(entry.target.target) : undefined;

function changeMembers(part: Part | undefined, change: (ids: number[]) => number[]): void {
  for (const list of ['membersIds', 'addedMembers', 'removedMembers'] as const) {
    const ids = part?.[list];
    if (part && ids) part[list] = change(ids);
  }
}

/** The entry with the cloud's numbers in the place of those that were given offline. */
export function onlineId<Entry extends ActionEntry>(given: Entry, mappings: readonly IdMapping[]): Entry {
  const entry = copyOf(given);
  const { record, edit, deployments } = partsOf(entry);
  for (const { kind, ...mapping } of mappings) {
    const renumber = (id: number) => (id === mapping.offlineId ? mapping.onlineId : id);
    if (kind === kindOf(entry)) {
      entry.id = renumber(entry.id);
      if (record) Object.assign(record, { id: entry.id });
    }
    if (kind !== 'animal') continue;
    for (const part of [record, edit, ...deployments]) {
      if (part?.animalId) part.animalId = renumber(part.animalId);
      if (memberKindOf(entry) === kind) changeMembers(part, (ids) => ids.map(renumber));
    }
  }
  return entry;
}

/** The entry without what the cloud has refused to create, or has lost. Answers nothing when it was about just that. */
export function leaveOut<Entry extends ActionEntry>(given: Entry, gone: readonly Subject[]): Entry | undefined {
  const entry = copyOf(given);
  const { record, edit } = partsOf(entry);
  const kind = memberKindOf(entry);
  // The members that an edit leaves alone tell whether it was to end the group.
  if (kind) changeMembers(edit ?? record, (ids) => ids.filter((id) => !gone.includes(itemIdOf(kind, id))));
  return isAbout(entry, gone) ? undefined : entry;
}
