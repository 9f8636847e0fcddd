/*
 * Cleans SVG markup with DOMPurify after each render that follows a change of the input, then
 * places the resulting picture in the box at 40 by 40 pixels.
 */
import { afterRenderEffect, ChangeDetectionStrategy, Component, ElementRef, input, viewChild } from '@angular/core';
import DOMPurify from 'dompurify';

/** Draws SVG markup from a record, without its scripts. Markup that holds no picture leaves the box empty. */
@Component({
  selector: 'table-datatable-svg',
  templateUrl: './datatable-svg.component.html',
  styleUrl: './datatable-svg.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableSvgComponent {
  readonly svg = input<string | null>();

  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');

  constructor() {
    afterRenderEffect(() => {
      // Null becomes an empty string. A fragment of nodes is requested so that the picture can be
      // moved into the page without being parsed again.
      const safe = DOMPurify.sanitize(this.svg() ?? '', {
        USE_PROFILES: { svg: true, svgFilters: true },
        RETURN_DOM_FRAGMENT: true,
      });
      const picture = safe?.querySelector('svg');
      picture?.setAttribute('width', '40px');
      picture?.setAttribute('height', '40px');
      // Replaces the previous picture, so none piles up when the input changes.
      this.box().nativeElement.replaceChildren(picture ?? '');
    });
  }
}
