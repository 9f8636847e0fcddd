import type { ValidValueRange } from '#common/records/catalogue/parameter';

export interface CodingOption {
  key: string;
  /** May hold markup. */
  label: string;
}

/** The codings that lie in the range, ordered by their keys as texts. */
export function codingOptions(codings?: Record<string, string>, range?: ValidValueRange): CodingOption[] {
  const isInRange = (value: number) =>
    (range?.list?.includes(value) ?? true) && !(value > (range?.max ?? Infinity) || value < (range?.min ?? -Infinity));
  return Object.entries(codings ?? {})
    .filter(([key]) => isInRange(Number(key)))
    .map(([key, label]) => ({ key, label }))
    .sort((first, second) => (first.key < second.key ? -1 : 1));
}
