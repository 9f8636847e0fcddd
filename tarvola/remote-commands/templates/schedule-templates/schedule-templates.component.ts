/*
 * Shows the store's templates in a table and opens the selected one for editing. The id held by
 * the injected selection service decides `selected`, which holds on to the open template while the
 * list changes beneath it. Adding, editing and deleting go through the store; a saving ends in a
 * snackbar message, a deletion in closing the card, and an export uses the row's own data.
 * `hideUserId` switches between the administrator's view and the user's, which affects the
 * columns, the locks and the table's id.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { noop, type Observable, tap } from 'rxjs';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { runNow } from '#web/core/requests/run-now';
import { CardComponent } from '#web/shared/components/card/card.component';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmDeleteComponent } from '#web/shared/dialogs/confirm-delete/confirm-delete.component';
import { LayoutWithSidebarComponent } from '#web/shared/layout/layout-with-sidebar/layout-with-sidebar.component';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import type { DatatableConfig } from '#web/table/config/datatable-config';
import { DatatableComponent } from '#web/table/datatable/datatable.component';
import { TableSelectionService } from '#web/table/selection/table-selection.service';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { exportScheduleJsonFile } from '../../model/schedule-json';
import { EditScheduleTemplateComponent } from '../edit-schedule-template/edit-schedule-template.component';
import { ScheduleTemplateFilterComponent } from '../schedule-template-filter/schedule-template-filter.component';
import { ScheduleTemplateModalComponent } from '../schedule-template-modal/schedule-template-modal.component';
import { type EditedTemplate, isMakerTemplate } from '../template-types';
import { templateColumns } from './template-columns';

/** Lists the schedule templates, and adds, edits, exports and deletes them. */
@Component({
  selector: 'rc-schedule-templates',
  imports: [
    CardComponent,
    DatatableComponent,
    EditScheduleTemplateComponent,
    LayoutWithSidebarComponent,
    MatButtonModule,
    MatIconModule,
    ScheduleTemplateFilterComponent,
  ],
  templateUrl: './schedule-templates.component.html',
  styleUrl: './schedule-templates.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleTemplatesComponent {
  private readonly dialogs = inject(DialogService);
  private readonly snackbar = inject(SnackbarService);
  private readonly selection = inject<TableSelectionService<string, ScheduleTemplateDto>>(TableSelectionService);
  protected readonly store = inject(ScheduleTemplatesProviderService);

  /**
   * With `booleanAttribute`, the bare attribute counts as true and the string 'false' as false.
   */
  readonly hideFilter = input(false, { transform: booleanAttribute });
  /** The user's view: no owners, and the maker's templates cannot be changed. */
  readonly hideUserId = input(false, { transform: booleanAttribute });
  readonly hideCustomerVisibility = input(false, { transform: booleanAttribute });

  /**
   * Undefined as long as no editor is rendered.
   */
  private readonly editor = viewChild(EditScheduleTemplateComponent);

  /**
   * The columns and the dialog for a new template both take these two, so they are gathered once.
   */
  private readonly flags = computed(() => ({
    hideUserId: this.hideUserId(),
    hideCustomerVisibility: this.hideCustomerVisibility(),
  }));
  /**
   * Until the store has a list, the table gets an empty one.
   */
  protected readonly templates = computed(() => this.store.templates() ?? []);

  /** The editor's own template selector reloads and narrows the list; neither may cost the open template its edits. */
  protected readonly selected = linkedSignal({
    // Tracks the id and the list together, so a reload brings in the fresh copy of the open
    // template just as a new selection does.
    source: () => ({ id: this.selection.singleSelectionSignal(), templates: this.templates() }),
    // The list comes first, so a reloaded copy wins over the one held before. With '7' open and a
    // filter that leaves only '3' and '4', the search goes on to the previous value and still
    // returns '7'. Without an id the result is undefined.
    computation: ({ id, templates }, previous?: { value: ScheduleTemplateDto | undefined }) =>
      [...templates, previous?.value].find((template) => template?.id === id),
    // Compares content, since a reload makes new objects. While nothing in the template has
    // changed, the signal keeps the old object and its readers are not notified.
    equal: (before, now) => sortedJson(before ?? {}) === sortedJson(now ?? {}),
  });

  /**
   * Each view has its own `uniqueId`. `userAccounts` is passed on uncalled and read only when a
   * cell needs it.
   */
  protected readonly config = computed((): DatatableConfig<ScheduleTemplateDto> => ({
    uniqueId: this.hideUserId() ? 'schedule-templates-preferences' : 'schedule-templates',
    title: 'Schedule Templates',
    sort: { internal: true },
    pagination: { internal: true, defaultSize: 25, showDataCount: true },
    compact: true,
    disableEditColumns: true,
    disableDragColumns: true,
    select: { single: 'id' },
    trackBy: (_index, { id }) => id,
    columns: templateColumns(this.flags(), this.store.userAccounts),
    rowActions: [
      {
        label: 'Export Schedule JSON',
        matIcon: 'download',
        doDisable: ({ schedule }) => !schedule?.scheduleType,
        disabledHoverText: 'Template has no schedule to export',
        onClick: (template) => this.exportTemplate(template),
      },
      {
        label: 'Delete Template',
        matIcon: 'delete',
        color: 'warn',
        doDisable: (template) => this.isLocked(template),
        disabledHoverText: 'Default template',
        onClick: (template) => this.confirmDelete(template),
      },
    ],
  }));

  constructor() {
    // Clears whatever filter an earlier user of the store left behind.
    this.store.resetFilter();
    inject(DestroyRef).onDestroy(() => this.clearSelection());
  }

  /**
   * Without an open editor there is nothing to lose, and the answer is false.
   */
  hasUnsavedChanges(): boolean {
    return !!this.editor()?.hasUnsavedChanges();
  }

  /**
   * In the administrator's view this is false for every template.
   */
  protected isLocked(template: ScheduleTemplateDto): boolean {
    return this.hideUserId() && isMakerTemplate(template);
  }

  protected clearSelection(): void {
    this.selection.deselectAll();
  }

  protected openNewTemplate(): void {
    // Makes `selected` undefined before the dialog opens.
    this.clearSelection();
    this.dialogs.openWider(ScheduleTemplateModalComponent, {
      data: { scheduleTemplate: {}, ...this.flags() },
      // Returns the observable to the dialog instead of subscribing to it here.
      save: (template) => this.reportSaved(this.store.add(template), template),
    });
  }

  protected saveTemplate(id: string, template: EditedTemplate): void {
    // `id` comes last so that it wins over one the object may still carry at run time.
    runNow(this.reportSaved(this.store.edit({ ...template, id }), template));
  }

  /** The store's transport shows a failure. */
  private reportSaved(saving: Observable<unknown>, { templateName }: EditedTemplate): Observable<unknown> {
    // `tap` acts on an emitted value, so a failed saving brings no success message and its error
    // passes on to the subscriber.
    return saving.pipe(tap(() => this.snackbar.success(`Template "${templateName}" saved successfully`)));
  }

  private exportTemplate({ schedule, templateName }: ScheduleTemplateDto): void {
    // Repeats the check that disables the action, and narrows `schedule` for the export call.
    if (schedule?.scheduleType) exportScheduleJsonFile(schedule, templateName);
    else this.snackbar.error('Template has no schedule to export.');
  }

  private confirmDelete({ id, templateName }: ScheduleTemplateDto): void {
    const closeCard = () => {
      // Another template may have been opened while the deletion ran, and its card stays. The
      // deleted one has to be deselected explicitly, because `selected` would otherwise go on
      // returning its previous value after it left the list.
      if (this.selected()?.id === id) this.clearSelection();
    };
    this.dialogs.open(ConfirmDeleteComponent, {
      data: {
        title: 'Delete Schedule Template',
        bodyText: `Are you sure you want to delete the template "${templateName}"?`,
      },
      // Without an error handler RxJS would report a failed deletion as an unhandled error. The
      // card then stays open.
      afterConfirm: () => this.store.delete(id).subscribe({ next: closeCard, error: noop }),
    });
  }
}
