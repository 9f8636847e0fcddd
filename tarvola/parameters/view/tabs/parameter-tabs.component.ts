/*
 * Keeps track of which category or custom page is open and passes the user's actions on to the
 * view's outputs. What was clicked is stored as a wish and checked against the current items and
 * titles whenever it is read, so a filter change cannot leave a vanished page selected.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import { ParameterDataService } from '../../display/parameter-data.service';
import type { ParameterItem } from '../../display/parameter-groups';
import type { ParameterViewComponent } from '../parameter-view.component';
import type { CustomCategory } from '../parameter-view-types';
import { ParameterRowComponent } from '../row/parameter-row.component';

/** One category at a time, chosen from a list that also has the host's own pages. This is where parameters are edited. */
@Component({
  selector: 'quillmark-parameter-tabs',
  imports: [
    MatButtonModule,
    MatButtonToggleModule,
    MatIconModule,
    MatTooltipModule,
    NgTemplateOutlet,
    ParameterRowComponent,
  ],
  templateUrl: './parameter-tabs.component.html',
  styleUrl: './parameter-tabs.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterTabsComponent {
  readonly view = input.required<ParameterViewComponent>();

  protected readonly store = inject(ParameterDataService);

  /**
   * Goes back to an empty choice when componentId changes, which opens the first page again.
   */
  private readonly choice = linkedSignal<unknown, { categoryId?: string; custom?: CustomCategory }>({
    source: () => this.view().componentId(),
    computation: () => ({}),
  });
  /**
   * If the chosen category is filtered out, the first one stands in; the choice itself is kept and
   * applies again when the category returns.
   */
  protected readonly selectedItem = computed(() => {
    const items = this.view().items();
    return items.find(({ category }) => category.id === this.choice().categoryId) ?? items.at(0);
  });
  /**
   * Undefined while a category can be shown and no listed custom page is chosen. Without any
   * category, the first custom page opens by itself.
   */
  protected readonly selectedCustom = computed(() => {
    const values = (this.view().categoryTitles() ?? []).map(({ value }) => value);
    return values.find((value) => value === this.choice().custom) ?? (this.selectedItem() ? undefined : values.at(0));
  });

  /** There is room for one text: that of the first device that has one. */
  protected readonly columns = computed(() => {
    const devices = this.view().deviceColumns();
    return [{ get: (id: string) => devices.map((column) => column.get(id)).find((text) => text != null) }];
  });

  /** Why Submit is disabled. */
  protected readonly objection = computed(() =>
    this.view().isBluetoothLost() ? 'Bluetooth connection lost' : this.view().submitObjection(),
  );

  /**
   * Replaces the whole choice, which also leaves the custom page.
   */
  protected onClickCategory(categoryId: string): void {
    this.choice.set({ categoryId });
    this.view().changeCategory.emit(categoryId);
  }

  /**
   * Keeps the categoryId, so that the earlier category returns if the host withdraws this page.
   */
  protected onClickCustomCategory(custom: CustomCategory): void {
    this.choice.update((choice) => ({ ...choice, custom }));
    this.view().changeCategory.emit(custom);
  }

  /** The button stays interactive while it is disabled, for the sake of its tooltip. */
  protected onSubmitChanges(): void {
    if (!this.objection()) this.view().submitParameter.emit(this.store.changedParameterDataList());
  }

  /**
   * The host hears of the reload while the edits are still in the store. Clearing editedIds closes
   * the editors that were opened by button.
   */
  protected onReload(): void {
    this.view().reload.emit();
    this.store.discardEdits();
    this.view().editedIds.set(new Set());
  }

  /**
   * Counts changes, not rows; it is 0 while the view hides changes.
   */
  protected changeCountOf({ subCategoriesWithParameters }: ParameterItem): number {
    const rows = subCategoriesWithParameters.flatMap(({ parametersWithData }) => parametersWithData);
    return this.view()
      .changes()
      .filter(({ parameterId }) => rows.some(({ parameter }) => parameter.id === parameterId)).length;
  }
}
