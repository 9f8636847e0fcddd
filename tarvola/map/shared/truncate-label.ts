/** The label as a narrow list shows it, and the tooltip that makes up for what was cut. */
export function truncateLabel(label: string, length: number): { text: string; tooltip: string } {
  return label.length > length
    ? { text: `${label.slice(0, length)}...`, tooltip: label }
    : { text: label, tooltip: '' };
}
