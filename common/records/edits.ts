import { AnimalSex } from './enumerations/item';
import type { AnyItemDto } from './items/any-item';
import type { DeploymentDto } from './items/deployment';

/** What users change in an item and in a deployment. The members of a group come and go one by one. */
export const editableFields = {
  item: [
    'name',
    'description',
    'label',
    'colorRgbCode',
    'animalSpeciesId',
    'animalSex',
    'dateOfBirth',
    'dateOfDeath',
    'deathComment',
    'collarId',
  ],
  deployment: [
    'animalId',
    'collarId',
    'startDate',
    'startLatitude',
    'startLongitude',
    'startPerson',
    'endDate',
    'endType',
    'endLatitude',
    'endLongitude',
    'endPerson',
    'wildlifeAccess',
    'age',
    'weight',
    'comment',
  ],
} as const satisfies { item: (keyof AnyItemDto)[]; deployment: (keyof DeploymentDto)[] };

const allFields = [...new Set([...editableFields.item, ...editableFields.deployment])];
export type Field = (typeof allFields)[number];

/** Only their day counts: the dialogs, the cloud and the database name different times of it. */
const days: Field[] = ['startDate', 'endDate', 'dateOfBirth', 'dateOfDeath'];

/** Half of one user's choice and half of another's would be nobody's. */
const inseparable: Field[][] = [
  ['startLatitude', 'startLongitude'],
  ['endDate', 'endType', 'endLatitude', 'endLongitude', 'endPerson'],
];
const togetherWith = (field: Field): Field[] => inseparable.find((group) => group.includes(field)) ?? [field];

/** The fields that a user has changed, as they are now; null stands for one that was emptied. */
export type Edit = { [Name in Field]?: (AnyItemDto & DeploymentDto)[Name] | null } & {
  /** What a group has gained and lost. A request may hold null in the place of either. */
  addedMembers?: number[];
  removedMembers?: number[];
};

const valueOf = (record: object, field: string): unknown => Reflect.get(record, field) ?? undefined;

const isEmpty = (value: unknown): boolean => value === undefined || value === '' || value === AnimalSex.Unknown;

function isChanged(before: object, after: object, field: Field): boolean {
  const [old, current] = [before, after].map((record) => {
    const value = valueOf(record, field);
    if (isEmpty(value)) return '';
    return days.includes(field) ? String(value).slice(0, 'yyyy-mm-dd'.length) : value;
  });
  return old !== current;
}

export function membersOf(record: object): Set<number> {
  const ids = valueOf(record, 'membersIds');
  return new Set(Array.isArray(ids) ? ids : []);
}

/** What a user has made of the record that a dialog has shown. A field that the dialog does not name stays as it was. */
export function editOf(shown: object, edited: object): Edit {
  const after = { ...shown, ...edited };
  const changed = allFields.filter((field) => isChanged(shown, after, field));
  const together = inseparable.filter((group) => group.some((field) => changed.includes(field)));
  const members = {
    addedMembers: [...membersOf(after).difference(membersOf(shown))],
    removedMembers: [...membersOf(shown).difference(membersOf(after))],
  };
  return Object.fromEntries([
    ...[...changed, ...together.flat()].map((field) => [field, valueOf(after, field) ?? null]),
    ...Object.entries(members).filter(([, ids]) => ids.length > 0),
  ]);
}

/** Whether the user has confirmed a dialog without changing anything. */
export const isUnchanged = (edit?: Edit): boolean => edit !== undefined && Object.keys(edit).length === 0;

/** Notes and colours are each user's own. */
export const sharedPart = ({ label, colorRgbCode, ...edit }: Edit): Edit => edit;

/** What one user's edit still has to say after another user has changed the same record later. */
export function remainderOf(older: Edit, newer: Edit): Edit {
  const { addedMembers, removedMembers, ...fields } = sharedPart(newer);
  const members = new Set(addedMembers).union(new Set(removedMembers));
  const remaining = Object.entries(older).map(([field, value]) => [
    field,
    Array.isArray(value) ? value.filter((id) => !members.has(id)) : value,
  ]);
  const isLeft = ([field, value]: unknown[]) => (Array.isArray(value) ? value.length > 0 : !(String(field) in fields));
  return Object.fromEntries(remaining.filter(isLeft));
}

/** The record as the edit leaves it. An emptied field stays in it without a value, so that a merge clears it, too. */
export function withEdit<Dto extends object>(record: Dto, edit: Edit): Dto {
  const { addedMembers, removedMembers, ...fields } = edit;
  const changed = { ...record };
  for (const [field, value] of Object.entries(fields)) Object.assign(changed, { [field]: value ?? undefined });
  if (!addedMembers?.length && !removedMembers?.length) return changed;
  const kept = membersOf(record).difference(new Set(removedMembers));
  return { ...changed, membersIds: [...kept.union(new Set(addedMembers))] };
}

/**
 * What is stored for an edit: the page's record, in which the fields that the user has not touched are as they are by
 * now. What the page does not know, such as a device's parameters, is no part of it.
 */
export function applyEdit<Dto extends object>(record: Dto, edit: Edit, current: Dto): Dto {
  // Records lack what is empty. Only a colour may be the page's own, drawn for want of one.
  const emptied = allFields.filter((field) => field in record && field !== 'colorRgbCode');
  const named = [...Object.keys(record), ...allFields, 'membersIds'].filter((field) => field in current);
  const untouched = [...emptied, ...named].map((field) => [field, valueOf(current, field)]);
  const changed = withEdit({ ...record, ...Object.fromEntries(untouched) }, edit);
  // A group ends with its last member. Whoever has left others in it, which are gone by now, has not meant that.
  const isBereft = membersOf(changed).size === 0 && membersOf(withEdit(record, edit)).size > 0;
  return isBereft ? { ...changed, membersIds: [...membersOf(current)] } : changed;
}

/** What was entered for a new record, as an edit. What is empty in it, nobody has emptied. */
export const enteredFor = (record: object): Edit =>
  Object.fromEntries(
    allFields.filter((field) => !isEmpty(valueOf(record, field))).map((field) => [field, valueOf(record, field)]),
  );

export const fieldsIn = (edit: Edit): Field[] => allFields.filter((field) => field in edit);

/** The fields in which a record does not say what an edit does. */
export const differingFields = (record: object, edit: Edit): Field[] =>
  fieldsIn(edit).filter((field) => isChanged(record, edit, field));

/** The part of an edit that a record says, too. */
export function saidBy(record: object, { addedMembers, removedMembers, ...edit }: Edit): Edit {
  const unsaid: string[] = differingFields(record, edit).flatMap(togetherWith);
  const members = membersOf(record);
  return {
    ...Object.fromEntries(Object.entries(edit).filter(([field]) => !unsaid.includes(field))),
    addedMembers: addedMembers?.filter((id) => members.has(id)),
    removedMembers: removedMembers?.filter((id) => !members.has(id)),
  };
}

/** What a record lacks of what was entered for the same thing. What it says already stays. */
export function lackingIn(record: object, entered: Edit): Edit {
  const differing = differingFields(record, entered);
  // Each user has a colour of their own, and is given one for want of a choice.
  const isTaken = (field: Field) =>
    field !== 'colorRgbCode' && differing.includes(field) && !isEmpty(valueOf(record, field));
  const isLacking = (field: Field) => !togetherWith(field).some(isTaken);
  return Object.fromEntries(differing.filter(isLacking).map((field) => [field, valueOf(entered, field)]));
}
