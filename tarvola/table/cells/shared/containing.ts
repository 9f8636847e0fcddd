/** The entries whose text contains the typed text, in any case. */
export function containing<Entry>(
  entries: readonly Entry[] | null | undefined,
  typed: string,
  textOf: (entry: Entry) => string = String,
): Entry[] {
  const search = typed.toLowerCase();
  return (entries ?? []).filter((entry) => textOf(entry).toLowerCase().includes(search));
}
