/*
 * Edits a schedule template in two halves: name, type, owner and visibility are signals linked to
 * the input, while the rules lie in the schedule service of the chosen type. A change of type
 * initializes the services anew, and the template's own schedule is handed to them only while its
 * type is the chosen one. `canSave` and `hasUnsavedChanges` look at both halves, and `onSave`
 * joins them into one object for the parent, which has to do the storing.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { askBeforeEnding } from '#web/core/services/ending.service';
import { DialogService } from '#web/shared/dialog/dialog.service';
import { ConfirmationDialogComponent } from '#web/shared/dialogs/confirmation-dialog/confirmation-dialog.component';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { CamerasFormatService } from '../../schedules/cameras-format.service';
import { ScheduleServices } from '../../schedules/schedule-services';
import { ScheduleViewComponent } from '../../schedules/schedule-view/schedule-view.component';
import { ADMIN_ACCOUNT_ID, type EditedTemplate, ownerLabel, TEMPLATE_TYPES } from '../template-types';

/**
 * Edits one template. Its schedule lives in the schedule services for as long as the editor is open. When the template
 * arrives again, as after a save, what has been edited since stays.
 */
@Component({
  selector: 'rc-edit-schedule-template',
  imports: [
    FormsModule,
    MatButtonModule,
    MatCheckboxModule,
    MatIconModule,
    MatInputModule,
    MatSelectModule,
    ScheduleViewComponent,
  ],
  host: { class: 'stack' },
  templateUrl: './edit-schedule-template.component.html',
  styles: '.name { flex: 1 1 220px; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EditScheduleTemplateComponent {
  private readonly store = inject(ScheduleTemplatesProviderService);
  private readonly schedules = inject(ScheduleServices);
  private readonly formats = inject(CamerasFormatService);
  private readonly dialogs = inject(DialogService);

  readonly scheduleTemplate = input<Partial<ScheduleTemplateDto>>({});
  readonly hideCustomerVisibility = input(false);
  readonly hideUserId = input(false);
  readonly buttonLabel = input('Save Changes');
  readonly buttonIcon = input('save');
  readonly readonly = input(false);
  readonly hasHighActivityCameraTrigger = input(false);

  readonly save = output<EditedTemplate>();

  protected readonly types = TEMPLATE_TYPES;
  protected readonly videoFormats = toSignal(this.formats.videoFormatsFromDeviceType$);
  protected readonly photoFormats = toSignal(this.formats.photoFormatsFromDeviceType$);

  /**
   * The linked fields have to be declared after `scheduleTemplate`, because `field` reads that
   * property while the instance is being built.
   */
  protected readonly name = this.field(({ templateName }) => templateName ?? '');
  /**
   * A schedule type that is not among the template types gives undefined, and without a type
   * nothing can be saved.
   */
  protected readonly type = this.field(
    ({ schedule }) => TEMPLATE_TYPES.find(({ value }) => value === schedule?.scheduleType)?.value,
  );
  protected readonly isVisible = this.field(({ visibleForCustomers }) => visibleForCustomers);
  protected readonly ownerId = this.field(({ userAccountId }) => userAccountId ?? ADMIN_ACCOUNT_ID);

  protected readonly isOwnedByAdmin = computed(() => this.ownerId() === ADMIN_ACCOUNT_ID);
  protected readonly owners = computed(() => {
    const accounts = this.store.userAccounts();
    // The set puts the admin first and drops the duplicate if the accounts contain the admin too.
    const ids = new Set([ADMIN_ACCOUNT_ID, ...accounts.map(({ item }) => item)]);
    return Array.from(ids, (id) => ({ id, label: ownerLabel(id, accounts) }));
  });
  protected readonly hasTemplatesOfType = computed(
    () => !!this.store.templates()?.some(({ schedule }) => schedule?.scheduleType === this.type()),
  );

  /** The template's schedule, while its type is the chosen one. */
  private readonly ownSchedule = computed(() => {
    // Choosing another type makes this undefined, and going back to the template's type brings its
    // schedule up again.
    const { schedule } = this.scheduleTemplate();
    return schedule?.scheduleType === this.type() ? schedule : undefined;
  });
  protected readonly canSave = computed(() => {
    const type = this.type();
    const service = type && this.schedules[type];
    // A template that keeps its type may be saved unchanged, provided its service has no
    // objection. A new template, or one given another type, needs a schedule that is both filled
    // and changed.
    return !!this.name() && !!service && (this.ownSchedule() ? !service.objection() : service.isFilledAndChanged());
  });

  /** Whether closing the editor would lose something. */
  readonly hasUnsavedChanges = computed(
    () =>
      this.name() !== (this.scheduleTemplate().templateName ?? '') ||
      this.schedules.editedServices().some((service) => service.isChanged()),
  );

  constructor() {
    askBeforeEnding('Unsaved changes of a schedule template would be lost.', this.hasUnsavedChanges);
    effect(() => {
      // This bare read makes the type a dependency of the effect, so that choosing another one
      // initializes the services again. The effect stands ahead of the one that hands over the
      // template's schedule, since a change of type can trigger both.
      this.type();
      this.schedules.initializeSchedules([]);
    });
    effect(() => {
      const schedule = this.ownSchedule();
      this.schedules.follow(schedule && [schedule]);
    });
    // Which collars a template will go to is not known, so every trigger is allowed.
    effect(() =>
      this.schedules.CAMERA.abilities.set({
        VIDEO: this.videoFormats(),
        PICTURE: this.photoFormats(),
        hasHighActivityTrigger: true,
      }),
    );
    // The services can outlive the editor, and without this reset its rules would still be in them
    // when the next screen uses them.
    inject(DestroyRef).onDestroy(() => this.schedules.resetSchedules());
  }

  protected onVisibilityChanged(isVisible: boolean): void {
    // The value is set before the question is asked, so confirming needs no handler and only
    // cancelling takes it back. Hiding a template is not asked about.
    this.isVisible.set(isVisible);
    if (!isVisible) return;
    this.dialogs.open(ConfirmationDialogComponent, {
      data: {
        title: 'Set as Visible For Customers',
        message: 'Are you sure you want all customers to see this template?',
      },
      afterCancel: () => this.isVisible.set(false),
    });
  }

  protected onSave(): void {
    const type = this.type();
    if (!type) return;
    // The input is spread first, so fields that cannot be edited here are passed on, while the
    // form's values win over the old ones.
    this.save.emit({
      ...this.scheduleTemplate(),
      templateName: this.name(),
      userAccountId: this.ownerId(),
      visibleForCustomers: this.isVisible(),
      schedule: this.schedules[type].toSchedule(),
    });
  }

  private field<Value>(read: (template: Partial<ScheduleTemplateDto>) => Value) {
    return linkedSignal<Partial<ScheduleTemplateDto>, Value>({
      source: this.scheduleTemplate,
      // A value counts as edited if it differs from what the previous input gave. With Elk as the
      // previous name, a typed Elk II stays when a new template arrives, whereas an unchanged Elk
      // is replaced by the new name. On the first run there is no `before`, so the template is
      // read. The comparison is by identity, so `read` should return primitives.
      computation: (template, before) =>
        before && before.value !== read(before.source) ? before.value : read(template),
    });
  }
}
