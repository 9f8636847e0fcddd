/** The nearest value within the bounds. Where they cross, `highest` holds. */
export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(Math.max(value, lowest), highest);
}
