import type { ScheduleDto } from './schedule';

export interface NewScheduleTemplateDto {
  templateName: string;
  schedule: ScheduleDto;
}

export interface ScheduleTemplateDto extends NewScheduleTemplateDto {
  id: string;
  /** -1 marks a template of the administration. */
  userAccountId?: number;
  visibleForCustomers?: boolean;
  templateFromQuillmark?: boolean;
}

/**
 * A template on its way to the cloud, which judges it. Its schedule may have come from there, and lack members that one of
 * our own making has.
 */
export interface ScheduleTemplateInputDto {
  templateName?: string;
  schedule?: object;
}

export interface ScheduleTemplateUpdateDto extends ScheduleTemplateInputDto {
  id: string;
}

/** What the cloud reads from a schedule file in the maker's XML format. */
export interface ConvertedScheduleDto {
  schedule: ScheduleDto;
}
