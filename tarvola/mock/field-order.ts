/** The record with its fields in the order in which the shell sends them. Fields that are not named come last. */
export function inFieldOrder<Fields extends object>(record: Fields, names: string): Fields {
  const places = names.split(/\s+/).filter((name) => name in record);
  return { ...Object.fromEntries(places.map((name) => [name, undefined])), ...record };
}
