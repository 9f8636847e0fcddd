/*
 * Lets a user find a schedule template by name, with the filtering left to an injected store. The
 * constructor sets the store's filter, an effect follows the `scheduleType` input, and typed text
 * reaches the store after a pause. Because the filter is shared, it is reset when the component is
 * destroyed.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, effect, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatInputModule } from '@angular/material/input';
import { MatProgressSpinnerModule } from '@angular/material/progress-spinner';
import { debounceTime, distinctUntilChanged } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import { runNow } from '#web/core/requests/run-now';
import { ScheduleTemplatesProviderService } from '../../command/schedule-templates-provider';
import { storedScheduleType } from '../../model/schedule-types';

/**
 * The control holds typed text, a chosen template, or null once it is reset.
 */
type FieldValue = ScheduleTemplateDto | string | null;

const typingPauseMilliseconds = 300;
const administrationUserId = -1;

/** A search field over the templates that fit a schedule type. It drives the store's shared filter. */
@Component({
  selector: 'rc-schedule-template-selector',
  imports: [MatAutocompleteModule, MatInputModule, MatProgressSpinnerModule, ReactiveFormsModule],
  templateUrl: './schedule-template-selector.component.html',
  styles: 'mat-spinner { margin-inline: 10px 4px; }',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScheduleTemplateSelectorComponent {
  protected readonly store = inject(ScheduleTemplatesProviderService);

  readonly scheduleType = input<ScheduleType>();
  readonly templateSelected = output<ScheduleTemplateDto>();

  protected readonly search = new FormControl<FieldValue>('');
  constructor() {
    this.store.setTemplateName();
    this.store.setUserIds([administrationUserId]);
    // An undefined type leaves the store's type filter as it is.
    effect(() => {
      const type = this.scheduleType();
      if (type) this.store.setScheduleType(storedScheduleType(type));
    });
    // The templates page lists the same store while its editor is open.
    inject(DestroyRef).onDestroy(() => this.store.resetFilter());
    // `takeUntilDestroyed` stands last so that destruction drops a pending search. Ahead of
    // `debounceTime`, its completion would flush the waiting value and set a name after the filter
    // was reset.
    this.search.valueChanges
      .pipe(debounceTime(typingPauseMilliseconds), distinctUntilChanged(), takeUntilDestroyed())
      .subscribe((value) => this.store.setTemplateName(this.textOf(value)));
  }

  /**
   * A template yields its name and null an empty string, so a cleared field sets the name filter
   * to ''.
   */
  protected readonly textOf = (value: FieldValue): string =>
    typeof value === 'string' ? value : (value?.templateName ?? '');

  protected refresh(): void {
    runNow(this.store.refresh());
  }
}
