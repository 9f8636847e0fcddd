import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { observeSize } from '#web/shared/layout/observe-size';
import { DetailsTopBarItemComponent } from '../details-top-bar-item/details-top-bar-item.component';
import type { TopBarFact } from '../top-bar-fact';

/**
 * The frame of every top bar: a row that scrolls sideways, with arrows while it overflows. The content comes first in
 * the row, then the facts; the slot `buttons` stays in view at the right.
 */
@Component({
  selector: 'quillmark-top-bar-strip',
  imports: [DetailsTopBarItemComponent, MatButtonModule, MatIconModule],
  templateUrl: './top-bar-strip.component.html',
  styleUrl: './top-bar-strip.component.scss',
  host: { class: 'surface' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TopBarStripComponent {
  readonly facts = input<readonly TopBarFact[]>([]);

  protected readonly showArrows = signal(false);
  protected readonly isLeftArrowDisabled = signal(false);
  protected readonly isRightArrowDisabled = signal(false);

  private readonly viewport = viewChild.required<ElementRef<HTMLElement>>('viewport');
  private readonly row = viewChild.required<ElementRef<HTMLElement>>('row');

  constructor() {
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      for (const { nativeElement } of [this.viewport(), this.row()]) {
        observeSize(nativeElement, destroyRef, () => this.checkArrows());
      }
    });
  }

  protected checkArrows(): void {
    const { scrollLeft, scrollWidth, clientWidth } = this.viewport().nativeElement;
    this.showArrows.set(scrollWidth > clientWidth);
    this.isLeftArrowDisabled.set(scrollLeft === 0);
    // On a scaled display the last offset can fall short of the end by a fraction of a pixel.
    this.isRightArrowDisabled.set(scrollLeft >= scrollWidth - clientWidth - 1);
  }

  protected scroll(direction: 1 | -1): void {
    this.viewport().nativeElement.scrollBy({ left: direction * 100, behavior: 'smooth' });
  }
}
