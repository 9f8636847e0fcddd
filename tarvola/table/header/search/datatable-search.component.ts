/*
 * Offers a search box that can be opened and closed, and reports what is typed in it once typing
 * pauses. Text flows from the `search` model through a 300 ms debounce and `convertNumberList` to
 * the `searchFieldEdit` output, so "12 and 13;14" leaves as "12,13,14" while the model keeps the
 * text as typed.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  input,
  linkedSignal,
  model,
  viewChild,
} from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { MatBadgeModule } from '@angular/material/badge';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';
import { debounceTime, map, skipWhile } from 'rxjs';
import { afterDrawing } from '../../filter-controls/after-drawing';
import { convertNumberList } from './search-text';

@Component({
  selector: 'table-datatable-search',
  imports: [MatBadgeModule, MatButtonModule, MatIconModule, MatInputModule, MatTooltipModule],
  templateUrl: './datatable-search.component.html',
  styleUrl: './datatable-search.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DatatableSearchComponent {
  readonly initialShowSearch = input(false);
  readonly search = model('');

  /** The empty text that the box starts with is no search; emptying it later ends one. */
  readonly searchFieldEdit = outputFromObservable(
    toObservable(this.search).pipe(
      debounceTime(300),
      map(convertNumberList),
      skipWhile((text) => text === ''),
    ),
  );

  /**
   * Can be toggled locally, yet starts over from `initialShowSearch` whenever that input changes.
   */
  protected readonly isOpen = linkedSignal(() => this.initialShowSearch());

  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');
  private readonly afterDrawing = afterDrawing();

  protected toggle(): void {
    this.isOpen.update((isOpen) => !isOpen);
    // Focus has to wait for the drawing, since an opened box has no field in the view before that.
    // Without a field the call does nothing.
    this.afterDrawing(() => this.field()?.nativeElement.focus());
  }
}
