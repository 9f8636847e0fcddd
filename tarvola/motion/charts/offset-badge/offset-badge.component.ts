/*
 * Renders a sphere as a compact row of labelled numbers, its centre on three axes and then its
 * radius, with an optional dot in the same colour as the text.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { Sphere } from '../motion-graph.service';

/** The offset and radius of a fitted sphere. */
@Component({
  selector: 'desktop-offset-badge',
  template: `
    @if (showDot()) {
      <span class="dot"></span>
    }
    @for (entry of entries(); track entry.label) {
      <span>
        <span class="muted">{{ entry.label }}</span>
        {{ entry.value.toFixed(3) }}
      </span>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 10px;
      padding: 4px 10px;
      font-weight: 600;
      white-space: nowrap;
    }
    .dot {
      width: 10px;
      height: 10px;
      border-radius: 50%;
      background: currentcolor;
    }
  `,
  host: { class: 'surface small monospace', '[style.color]': 'color()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OffsetBadgeComponent {
  readonly sphere = input.required<Sphere>();
  readonly color = input<string>();
  readonly showDot = input(false);

  protected readonly entries = computed(() => {
    // A sphere without a radius counts as a unit sphere and reads 1.000. Labels and values pair by
    // position, so offset must hold three numbers for the radius to land under R.
    const { offset, radius = 1 } = this.sphere();
    const values = [...offset, radius];
    return ['X:', 'Y:', 'Z:', 'R:'].map((label, index) => ({ label, value: values[index] }));
  });
}
