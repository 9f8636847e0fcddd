/*
 * Holds the type choices and the ownership rules behind the template table's columns and locks.
 */
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import type { TemplateOwnerChoice } from '../command/schedule-templates-provider';

export const TEMPLATE_TYPES = [
  { value: 'GPS', label: 'GPS' },
  { value: 'DUVRIN_GPS', label: 'Duvrin GPS' },
  { value: 'VHF', label: 'Beacon' },
  { value: 'COMMUNICATION', label: 'Communication' },
  { value: 'CAMERA', label: 'Camera' },
] as const;

export const ADMIN_ACCOUNT_ID = -1;

/** A template as its editor hands it back; one that is yet to be added has no id. */
export type EditedTemplate = Omit<ScheduleTemplateDto, 'id'>;

/**
 * With `??` an explicit false is decisive: flagged false, even a template of account -1 is not a
 * maker's template. The account counts only when the flag is missing.
 */
export function isMakerTemplate({ templateFromQuillmark, userAccountId }: Partial<ScheduleTemplateDto>): boolean {
  return templateFromQuillmark ?? userAccountId === ADMIN_ACCOUNT_ID;
}

/**
 * An id without an entry, such as 42, shows as '42'; a missing id without a match gives ''.
 */
export function ownerLabel(id: number | undefined, accounts: readonly TemplateOwnerChoice[]): string {
  if (id === ADMIN_ACCOUNT_ID) return 'Admin';
  return accounts.find(({ item }) => item === id)?.label ?? String(id ?? '');
}
