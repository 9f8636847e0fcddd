import type { ScheduleDto } from './schedule';

export interface NewScheduleTemplateDto {
  templateName: string;
  schedule: ScheduleDto;
}

export interface ScheduleTemplateDto extends NewScheduleTemplateDto {
  id: number;
  /** -1 marks a template of the administration. */
  userAccountId?: number;
  visibleForCustomers?: boolean;
  templateFromQuillmark?: boolean;
}

/** What the cloud reads from a schedule file in the maker's XML format. */
export interface ConvertedScheduleDto {
  schedule: ScheduleDto;
}
