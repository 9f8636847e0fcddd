/*
 * Keeps the list of schedule templates with its search filter, and sends changes to the cloud. The
 * setters only change searchFilter; templates follows at once from what is stored, while the
 * stream in the constructor waits for a pause and then loads the list again. Adding, editing and
 * deleting run through change, which reloads after the request. Loading is shown while either the
 * list or one of the counted requests is under way.
 */
import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import {
  catchError,
  debounceTime,
  defer,
  distinctUntilChanged,
  EMPTY,
  finalize,
  map,
  type Observable,
  of,
  switchMap,
} from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  ConvertedScheduleDto,
  NewScheduleTemplateDto,
  ScheduleTemplateDto,
} from '#common/records/schedules/schedule-template';
import { reloadable } from '#web/core/requests/reloadable';
import { containing } from '#web/shared/format/containing';
import type {
  ScheduleTemplateFilter,
  ScheduleTemplatesProvider,
  TemplateOwnerChoice,
} from './schedule-templates-provider';
import { ScheduleTemplatesRestService } from './schedule-templates-rest.service';

const filterPauseMilliseconds = 300;

/** The user's templates in the cloud, filtered here. It offers no owners and does not filter by them. */
@Injectable({ providedIn: 'root' })
export class AppScheduleTemplatesProviderService implements ScheduleTemplatesProvider {
  private readonly rest = inject(ScheduleTemplatesRestService);
  /**
   * A count and not a flag, because requests can overlap: when the first of two ends, 1 is left
   * and isLoading stays true.
   */
  private readonly runningRequests = signal(0);

  private readonly stored = reloadable<ScheduleTemplateDto[] | undefined>(
    () => this.rest.getScheduleTemplates(),
    undefined,
  );
  readonly isLoading = computed(() => this.stored.isLoading() || this.runningRequests() > 0);
  readonly searchFilter = signal<ScheduleTemplateFilter>({});
  /**
   * Stays undefined until a list is stored, which sets "not loaded" apart from "nothing matches".
   */
  readonly templates = computed(() => {
    const stored = this.stored();
    return stored && filterAndSort(stored, this.searchFilter());
  });
  readonly userAccounts = signal<TemplateOwnerChoice[]>([]);

  constructor() {
    // The first filter passes through as well, so creating the service starts the first load after
    // the pause. The comparison is by JSON, which omits undefined: {} and { templateName:
    // undefined } are the same filter. The catchError sits inside the switchMap, since an error
    // that reached the outer stream would end it.
    toObservable(this.searchFilter)
      .pipe(
        debounceTime(filterPauseMilliseconds),
        // Until a load has succeeded, whoever opens the list asks for it again.
        distinctUntilChanged((before, now) => !!this.stored() && JSON.stringify(before) === JSON.stringify(now)),
        // The road has shown the failure, and later filters must still load.
        switchMap((filter) => this.refresh(filter).pipe(catchError(() => EMPTY))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /**
   * The default filter is read when the method is called, without making a surrounding computation
   * depend on it. Nothing happens before someone subscribes.
   */
  refresh(filter = untracked(this.searchFilter)): Observable<ScheduleTemplateDto[]> {
    return defer(() => {
      this.searchFilter.set(filter);
      return this.stored.load();
    }).pipe(map((templates = []) => filterAndSort(templates, filter)));
  }

  setScheduleType(scheduleType?: ScheduleType): void {
    this.searchFilter.update((filter) => ({ ...filter, scheduleType }));
  }

  setTemplateName(templateName?: string): void {
    this.searchFilter.update((filter) => ({ ...filter, templateName }));
  }

  /**
   * filterAndSort does not look at the ids, yet the changed filter still makes the stream load
   * again.
   */
  setUserIds(userIds: number[]): void {
    this.searchFilter.update((filter) => ({ ...filter, userIds }));
  }

  resetFilter(): void {
    this.searchFilter.set({});
  }

  add({ templateName, schedule }: NewScheduleTemplateDto): Observable<ScheduleTemplateDto[]> {
    return this.change(() => this.rest.addScheduleTemplate({ templateName, schedule }));
  }

  edit({ id, templateName, schedule }: ScheduleTemplateDto): Observable<ScheduleTemplateDto[]> {
    return this.change(() => this.rest.editScheduleTemplate({ id, templateName, schedule }));
  }

  delete(id: string): Observable<ScheduleTemplateDto[]> {
    return this.change(() => this.rest.deleteScheduleTemplate(id));
  }

  fromXmlString(type: ScheduleType, lines: string[], isConfirmed: boolean): Observable<ConvertedScheduleDto> {
    return this.whileLoading(() => this.rest.fromXmlString(type, lines, isConfirmed));
  }

  /** A failed reload is no failed change: whoever repeated that would make a second template. */
  private change(request: () => Observable<unknown>): Observable<ScheduleTemplateDto[]> {
    // Falls back to the list as last stored, or to an empty one. An error of the request itself is
    // not caught here and reaches the caller, and then no reload follows.
    const refresh = () => this.refresh().pipe(catchError(() => of(this.templates() ?? [])));
    return this.whileLoading(request).pipe(switchMap(refresh));
  }

  private whileLoading<Answer>(request: () => Observable<Answer>): Observable<Answer> {
    // Counting starts on subscription, and finalize takes it back on completion, failure or
    // unsubscribing, so each increment has its decrement.
    return defer(() => {
      this.runningRequests.update((count) => count + 1);
      return request();
    }).pipe(finalize(() => this.runningRequests.update((count) => count - 1)));
  }
}

/**
 * The filters make a new array, so the sort in place leaves the stored list untouched. Without a
 * schedule type all types pass, and a template without a name sorts as an empty text, ahead of the
 * named ones.
 */
function filterAndSort(templates: ScheduleTemplateDto[], filter: ScheduleTemplateFilter): ScheduleTemplateDto[] {
  const nameOf = (template: ScheduleTemplateDto) => template.templateName ?? '';
  const isWantedName = containing(filter.templateName ?? '');
  return templates
    .filter(({ schedule }) => !filter.scheduleType || schedule?.scheduleType === filter.scheduleType)
    .filter((template) => isWantedName(nameOf(template)))
    .sort((one, other) => nameOf(one).localeCompare(nameOf(other)));
}
