/*
 * Builds the column set of the template table for either view. Two switches decide which columns
 * exist. The accounts arrive as a function that the owner column calls while it translates a cell,
 * so it reads the list of that moment.
 */
import type { ScheduleTemplateDto } from '#common/records/schedules/schedule-template';
import type { DatatableColumn } from '#web/table/config/datatable-column';
import type { TemplateOwnerChoice } from '../../command/schedule-templates-provider';
import { ADMIN_ACCOUNT_ID, isMakerTemplate, ownerLabel, TEMPLATE_TYPES } from '../template-types';

const yesOrNo = (answer: boolean | undefined) => (answer ? 'Yes' : 'No');

export function templateColumns(
  { hideUserId, hideCustomerVisibility }: { hideUserId: boolean; hideCustomerVisibility: boolean },
  accounts: () => readonly TemplateOwnerChoice[],
): DatatableColumn<ScheduleTemplateDto>[] {
  // A column that is switched off leaves false in its place, which the last step removes. Columns
  // 4 and 5 both read `userAccountId` but exclude each other, as one needs `hideUserId` and the
  // other its absence.
  const columns: (DatatableColumn<ScheduleTemplateDto> | false)[] = [
    { columnId: 1, fieldName: 'templateName', headerName: 'Template Name', trim: 50, sticky: 'start' },
    {
      columnId: 2,
      fieldName: 'schedule.scheduleType',
      headerName: 'Schedule Type',
      // VHF shows as 'Beacon'; a type that is not in the list shows under its own value.
      translator: ({ schedule }) =>
        TEMPLATE_TYPES.find(({ value }) => value === schedule?.scheduleType)?.label ?? schedule?.scheduleType,
    },
    hideUserId && {
      columnId: 5,
      fieldName: 'userAccountId',
      headerName: 'Default',
      translator: (template) => yesOrNo(isMakerTemplate(template)),
    },
    !hideCustomerVisibility && {
      columnId: 3,
      fieldName: 'visibleForCustomers',
      headerName: 'Visible For Customers',
      // Only templates of the admin account have an answer here; for others the cell is blank.
      translator: ({ userAccountId, visibleForCustomers }) =>
        userAccountId === ADMIN_ACCOUNT_ID ? yesOrNo(visibleForCustomers) : '',
    },
    !hideUserId && {
      columnId: 4,
      fieldName: 'userAccountId',
      headerName: 'Temmplate Owner',
      translator: ({ userAccountId }) => ownerLabel(userAccountId, accounts()),
      // Prefers the account's additional info. The admin account, an unknown id or an empty text
      // falls back to the label.
      cellHoverText: ({ userAccountId: id }) =>
        (id !== ADMIN_ACCOUNT_ID && accounts().find(({ item }) => item === id)?.additionalInfo) ||
        ownerLabel(id, accounts()),
    },
  ];
  return columns.filter((column) => column !== false);
}
