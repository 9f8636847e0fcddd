import { remainderOf } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { IdMapping } from '#desktop/database/entities/uploads/id-mapping.entity';
import { itemIdOf } from '#desktop/database/help/item-id';
import {
  type ActionEntry,
  type Addition,
  firstDeployment,
  isEdit,
  kindOf,
  memberKindOf,
  type Subject,
  subjectOf,
} from './entry-subjects';

type NumberOf = (kind: IdMapping['kind'], id: number) => number | undefined;

const changedMembers = ['addedMembers', 'removedMembers'];

/** What the cloud has made of an addition. */
export type Made = AnyItemDto | DeploymentDto;

/** A copy of the entry with other numbers in these fields of its record, however deep. A member without one goes. */
function withNumbers<Entry extends ActionEntry>(entry: Entry, fields: string[], numberOf: NumberOf): Entry {
  const copy = (field: string, value: unknown) => {
    if (!fields.includes(field) || !value) return value;
    const memberKind = memberKindOf(entry);
    if (Array.isArray(value)) return memberKind ? value.flatMap((id) => numberOf(memberKind, id) ?? []) : value;
    return numberOf('animal', Number(value));
  };
  return 'dto' in entry && entry.dto ? { ...entry, dto: JSON.parse(JSON.stringify(entry.dto), copy) } : { ...entry };
}

/** The entry with the cloud's numbers in the place of those that were given offline. */
export function onlineId<Entry extends ActionEntry>(given: Entry, mappings: readonly IdMapping[]): Entry {
  const numberOf = (kind: IdMapping['kind'], id: number) =>
    mappings.find((one) => one.kind === kind && one.offlineId === id)?.onlineId ?? id;
  const entry = withNumbers(given, ['animalId', 'membersIds', ...changedMembers], numberOf);
  entry.id = numberOf(kindOf(entry), entry.id);
  if ('dto' in entry && entry.dto) entry.dto.id = entry.id;
  return entry;
}

/** A group's entry without the members that the cloud has refused to create, or has lost. Nothing is left of any other. */
export function leaveOut<Entry extends ActionEntry>(entry: Entry, gone: readonly Subject[]): Entry | undefined {
  if (!memberKindOf(entry) || gone.includes(subjectOf(entry))) return undefined;
  // The members that an edit leaves alone tell whether it was to end the group.
  const lists = isEdit(entry) ? changedMembers : ['membersIds'];
  const rest = withNumbers(entry, lists, (kind, id) => (gone.includes(itemIdOf(kind, id)) ? undefined : id));
  if (isEdit(rest)) rest.dto.edit = remainderOf(rest.dto.edit, {});
  return rest;
}

/** The numbers that the cloud has given to what an addition was to make. */
export function mappingsOf(addition: Addition, made: Made): IdMapping[] {
  const first = firstDeployment(addition);
  const madeFirst = 'deployments' in made ? made.deployments?.at(0) : undefined;
  return [
    { kind: kindOf(addition), offlineId: addition.id, onlineId: made.id },
    ...(first && madeFirst ? [{ kind: 'deployment' as const, offlineId: first.id, onlineId: madeFirst.id }] : []),
  ];
}
