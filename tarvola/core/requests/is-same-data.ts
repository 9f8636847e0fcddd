/**
 * Whether two answers hold the same data. A signal that compares by it keeps the object that is known already, and so
 * disturbs nobody when a load brings nothing new. Unlike texts of them, it can compare millions of rows.
 */
export function isSameData(first: unknown, second: unknown): boolean {
  if (Object.is(first, second)) return true;
  if (!first || !second || typeof first !== 'object' || typeof second !== 'object') return false;
  const fields = Object.keys(first);
  return (
    fields.length === Object.keys(second).length &&
    fields.every((field) => isSameData(Reflect.get(first, field), Reflect.get(second, field)))
  );
}
