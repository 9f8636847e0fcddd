/** The number that a form field holds; nothing when it is blank or no number. */
export function optionalNumber(value: string | number | null | undefined): number | undefined {
  const text = String(value ?? '').trim();
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined;
}
