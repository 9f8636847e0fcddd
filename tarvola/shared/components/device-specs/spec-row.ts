export interface SpecRow {
  header: string;
  text: string;
}

/** Keeps the order and leaves out what is missing, empty, 0 or false. */
export function presentRows(values: Record<string, string | number | boolean | null | undefined>): SpecRow[] {
  return Object.entries(values).flatMap(([header, value]) => (value ? { header, text: String(value) } : []));
}

export function withUnit(value: number | null | undefined, unit: string): string | undefined {
  return value ? `${value} ${unit}` : undefined;
}
