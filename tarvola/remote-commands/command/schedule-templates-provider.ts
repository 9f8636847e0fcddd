import { InjectionToken, type Signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  ConvertedScheduleDto,
  NewScheduleTemplateDto,
  ScheduleTemplateDto,
} from '#common/records/schedules/schedule-template';

export interface ScheduleTemplateFilter {
  scheduleType?: ScheduleType;
  templateName?: string;
  userIds?: number[];
}

export interface TemplateOwnerChoice {
  /** The user's id. */
  item: number;
  label: string;
  additionalInfo?: string;
}

/** The stored templates, under one filter that all their users share. Operations start on subscription. */
export interface ScheduleTemplatesProvider {
  /** The templates that pass the filter; absent until the first load. */
  readonly templates: Signal<ScheduleTemplateDto[] | undefined>;
  readonly isLoading: Signal<boolean>;
  /** The list is loaded again shortly after each change. */
  readonly searchFilter: Signal<ScheduleTemplateFilter>;
  readonly userAccounts: Signal<TemplateOwnerChoice[]>;

  refresh(filter?: ScheduleTemplateFilter): Observable<ScheduleTemplateDto[]>;
  setScheduleType(scheduleType?: ScheduleType): void;
  setTemplateName(templateName?: string): void;
  setUserIds(userIds: number[]): void;
  resetFilter(): void;

  /** Like the next two, it answers with the refreshed list. */
  add(template: NewScheduleTemplateDto): Observable<ScheduleTemplateDto[]>;
  edit(template: ScheduleTemplateDto): Observable<ScheduleTemplateDto[]>;
  delete(id: string): Observable<ScheduleTemplateDto[]>;

  /** Converts the lines of a Tessary X schedule file. */
  fromXmlString(
    scheduleType: ScheduleType,
    lines: string[],
    confirmDefaultSkipCountIsNotSupported: boolean,
  ): Observable<ConvertedScheduleDto>;
}

export const ScheduleTemplatesProviderService = new InjectionToken<ScheduleTemplatesProvider>(
  'ScheduleTemplatesProviderService',
);
