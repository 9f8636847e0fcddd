import { DestroyRef, Directive, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { FilterOptionLists } from '../filter-option-lists';

/** Ties a page filter to its fields in the shared form. It follows its enabling field only at the start and on a reset. */
@Directive({ host: { '[attr.title]': 'null' } })
export abstract class FilterBaseComponent implements OnInit {
  readonly filtersForm = input.required<FormGroup>();
  readonly title = input('');
  readonly icon = input<string>();
  readonly svgIcon = input<string>();
  readonly pageName = input<string>();
  readonly isLocalTimeFilterVisible = input(true);

  // The names of the filter's fields in the form.
  readonly controlName = input('');
  readonly filterEnableControl = input('');
  readonly utcFrom = input('');
  readonly utcTo = input('');
  readonly lmtFrom = input('');
  readonly lmtTo = input('');
  readonly recentValue = input('');
  readonly recentUnit = input('');

  readonly isExpanded = signal(false);

  protected readonly filterList = FilterOptionLists;
  private readonly destroyRef = inject(DestroyRef);
  /** The form is no signal, so views depend on this count of its changes. */
  private readonly revision = signal(0);

  ngOnInit(): void {
    this.isExpanded.set(Boolean(this.read(this.enablingField())));
    this.watch(this.enablingField(), (isEnabled) => {
      if (isEnabled === null) this.isExpanded.set(false);
    });
    this.filtersForm()
      .valueChanges.pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.revision.update((count) => count + 1));
  }

  toggleShowFilter(): void {
    this.setExpanded(!this.isExpanded());
  }

  /** A click that closed the filter may still bubble through its body. */
  onBodyClick(): void {
    if (this.isExpanded() && !this.read(this.enablingField())) this.write(this.enablingField(), true);
  }

  protected setExpanded(isExpanded: boolean): void {
    this.isExpanded.set(isExpanded);
    this.write(this.enablingField(), isExpanded);
  }

  protected enablingField(): string {
    return this.filterEnableControl();
  }

  protected read<Value = unknown>(field: string): Value | undefined {
    this.revision();
    return this.filtersForm().get(field)?.value ?? undefined;
  }

  protected write(field: string, value: unknown): void {
    this.filtersForm().get(field)?.setValue(value);
  }

  /** For what follows from another change, or from the start: some pages reload on every announced change. */
  protected writeQuietly(field: string, value: unknown): void {
    this.filtersForm().get(field)?.setValue(value, { emitEvent: false });
    this.revision.update((count) => count + 1);
  }

  protected watch(field: string, listener: (value: unknown) => void): void {
    this.filtersForm().get(field)?.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(listener);
  }
}
