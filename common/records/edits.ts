/** Dialogs leave an empty text or a cleared tick where the stored record has nothing. */
function comparable(value: unknown): unknown {
  if (Array.isArray(value)) return value.length > 0 ? value : undefined;
  return value || value === 0 ? value : undefined;
}

const setOf = (value: unknown) => new Set<unknown>(Array.isArray(value) ? value : []);

/** Lists are the same in any order. */
export function isSameValue(one: unknown, other: unknown): boolean {
  const values = [one, other].map(comparable);
  return values.every(Array.isArray)
    ? setOf(one).symmetricDifference(setOf(other)).size === 0
    : values[0] === values[1];
}

/**
 * What the edit of one field makes of its current value, which others may have changed too. Lists change entry by entry.
 * One that the user has not emptied stays as it is rather than end up empty.
 */
export function editValue(current: unknown, edited: unknown, former: unknown): unknown {
  if (!Array.isArray(edited) && !Array.isArray(former)) return edited;
  const [before, after] = [setOf(former), setOf(edited)];
  const list = setOf(current).difference(before.difference(after)).union(after.difference(before));
  return list.size > 0 || after.size === 0 ? [...list] : current;
}

/**
 * What a page has changed in the record that it knew, as it has to be put on the current one. The fields of one setting
 * change together: half of one choice and half of another would be nobody's.
 */
export function editsOf<Dto extends object>(
  current: Dto,
  former: Dto,
  edited: Dto,
  settings: readonly (readonly (keyof Dto & string)[])[] = [],
): object {
  const isEdited = (field: string) => !isSameValue(Reflect.get(edited, field), Reflect.get(former, field));
  const fields = [...Object.keys(edited).filter(isEdited), ...settings.filter((names) => names.some(isEdited)).flat()];
  const values = fields.map((field) => {
    const [present, after, before] = [current, edited, former].map((record): unknown => Reflect.get(record, field));
    return [field, editValue(present, after, before)];
  });
  return Object.fromEntries(values);
}

/** The current record with what a page has changed in the one that it knew. */
export function withEdits<Dto extends object>(
  current: Dto,
  former: Dto,
  edited: Dto,
  settings?: readonly (readonly (keyof Dto & string)[])[],
): Dto {
  return { ...current, ...editsOf(current, former, edited, settings) };
}
