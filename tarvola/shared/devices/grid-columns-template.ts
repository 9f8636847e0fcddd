/**
 * The columns of a view that shows `count` devices side by side after a column of names.
 * `widths` gives the column width for up to so many devices.
 */
export function gridColumnsTemplate(
  count: number,
  defaultWidth: string,
  widths?: Readonly<Record<number, string | undefined>> | null,
): string {
  const steps = Object.keys(widths ?? {})
    .map(Number)
    .filter(Number.isFinite)
    .sort((first, second) => first - second);
  const step = steps.find((devices) => devices >= Math.max(count, 1)) ?? steps.at(-1);
  const width = (step !== undefined && widths?.[step]) || defaultWidth;
  return count > 0 ? `${width} repeat(${count}, ${width})` : `${width} ${width}`;
}
