/**
 * Writes one CSV cell, quoted only when needed; null becomes empty.
 */
export function csvCell(value: unknown, separator: string): string {
  const text = String(value ?? '');
  return text && (text.includes(separator) || /["\n\r]/.test(text)) ? `"${text.replaceAll('"', '""')}"` : text;
}
