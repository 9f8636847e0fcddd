/**
 * A table sizes its columns by the rows that are drawn, so they would twitch while it scrolls. This keeps each column
 * of plain cells as wide as the widest value it has shown.
 */
export class SteadyWidths {
  private readonly widths = new Map<HTMLElement, number>();

  hold(area: HTMLElement): void {
    const headers = area.querySelectorAll<HTMLElement>('thead th');
    for (const value of area.querySelectorAll<HTMLElement>('td:not(.ellipsis) > table-plain-cell > .value')) {
      const header = headers[value.closest('td')?.cellIndex ?? -1];
      if (header) this.widths.set(header, Math.max(this.widths.get(header) ?? 0, value.offsetWidth));
    }
    for (const [header, width] of this.widths) header.style.setProperty('--held-width', `${width + 1}px`);
  }

  release(): void {
    for (const header of this.widths.keys()) header.style.removeProperty('--held-width');
    this.widths.clear();
  }
}
