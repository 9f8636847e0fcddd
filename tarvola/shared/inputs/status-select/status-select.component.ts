import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  input,
  output,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { MatIconModule } from '@angular/material/icon';
import { MatSelectModule, MatSelect } from '@angular/material/select';
import { MatTooltipModule } from '@angular/material/tooltip';
import { NgxMatSelectSearchModule } from 'ngx-mat-select-search';
import { containing } from '../../format/containing';

export type StatusColor = 'success' | 'warning' | 'danger' | 'info' | 'neutral';

export interface StatusSelectOption<Value = unknown> {
  /** The empty text stands for "no status". */
  value: Value;
  label: string;
  icon?: string;
  color?: StatusColor;
}

/** Shows or edits one value of a fixed list. A choice shows only once the caller passes it back in as `value`. */
@Component({
  selector: 'quillmark-status-select',
  imports: [FormsModule, MatIconModule, MatSelectModule, MatTooltipModule, NgTemplateOutlet, NgxMatSelectSearchModule],
  templateUrl: './status-select.component.html',
  styleUrl: './status-select.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StatusSelectComponent<Value> {
  readonly value = input<Value | null>();
  readonly options = input.required<readonly StatusSelectOption<Value>[]>();
  readonly editable = input(false, { transform: booleanAttribute });
  readonly placeholder = input('Select…');
  readonly emptySymbol = input('—');
  readonly searchable = input(false, { transform: booleanAttribute });

  readonly valueChange = output<Value>();

  private readonly injector = inject(Injector);

  protected readonly searchText = signal('');
  protected readonly selected = computed(() => this.options().find((option) => option.value === this.value()));

  protected readonly filteredOptions = computed(() => {
    const matches = containing(this.searchable() ? this.searchText().trim() : '');
    return this.options().filter((option) => option.value === '' || matches(option.label));
  });

  /** A list box may hold only options, so with a search box the panel is a dialog around the list. */
  protected onOpened(select: MatSelect): void {
    if (!this.searchable()) return;
    const markPanel = () => {
      const panel: HTMLElement | undefined = select.panel?.nativeElement;
      panel?.setAttribute('role', 'dialog');
      panel?.removeAttribute('aria-multiselectable');
    };
    afterNextRender(markPanel, { injector: this.injector });
  }

  protected onSearch(text: string, select: MatSelect): void {
    this.searchText.set(text);
    // The select would go on naming an option that has gone as its active one.
    if (this.filteredOptions().length === 0) select._keyManager.setActiveItem(-1);
  }

  protected onSelect(value: Value, select: MatSelect): void {
    this.valueChange.emit(value);
    select.value = this.value();
  }
}
