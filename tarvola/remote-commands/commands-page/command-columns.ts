/*
 * Builds the columns of the commands table, each tying a field of the command to a header and,
 * where needed, to a way of showing it. The services are injected once, when the list is built;
 * the callbacks run later for single rows and read the signals then. Columns made before the
 * catalogue or the collars are loaded therefore show the right content afterwards.
 */
import { inject } from '@angular/core';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { DeviceDataService } from '#web/items/catalogue/device-data.service';
import { ItemService } from '#web/items/item/item.service';
import { Translator } from '#web/shared/format/translator';
import { CommandContentService } from '#web/table/cells/commands/command-content.service';
import type { DatatableColumn } from '#web/table/config/datatable-column';

/**
 * Call it in an injection context, such as a field initialiser of a component.
 */
export function injectCommandColumns(): DatatableColumn<CustomerCommandDto>[] {
  // Keeps the signal, not its value; reading it here would freeze the list as it is now.
  const parameters = inject(DeviceDataService).parameters;
  const collars = inject(ItemService).idMap.collar;
  const content = inject(CommandContentService);
  return [
    { columnId: 0, fieldName: 'idDevice', headerName: 'Collar ID', compactModeSize: 7 },
    {
      columnId: 1,
      fieldName: 'commandState',
      headerName: 'Command Status',
      translator: ({ commandState }) => Translator.commandState(commandState),
      // The usual text colour is too faint on the blue and the red.
      cellStyle: ({ commandState }) => ({ ...Translator.commandStateColor(commandState), color: 'black' }),
      compactModeSize: 10,
    },
    {
      columnId: 2,
      fieldName: 'deviceCommand',
      headerName: 'Content',
      component: {
        name: 'DatatableCommandContentComponent',
        input: { row: (row) => row, parameters: () => parameters() },
      },
      // The cell is drawn by a component, which a CSV file cannot hold, so the export gets the
      // same content as one string.
      csvTranslator: (row) => content.getCombinedString(row, parameters()),
      compactModeSize: 15,
    },
    {
      columnId: 3,
      fieldName: 'insertTs',
      headerName: 'Creation Date',
      translator: ({ insertTs }) => Translator.utcDate(insertTs),
      compactModeSize: 10,
    },
    {
      columnId: 4,
      fieldName: 'receivedResponseTime',
      headerName: 'Received Response Time',
      translator: ({ receivedResponseTime }) => Translator.utcDate(receivedResponseTime),
      compactModeSize: 10,
    },
    {
      columnId: 5,
      fieldName: 'originCode',
      headerName: 'Origin',
      translator: ({ originCode }) => Translator.originWithEmail(originCode),
    },
    {
      columnId: 6,
      fieldName: 'creator',
      headerName: 'Created By',
      // With || an empty creator is replaced as well, which ?? would let through.
      translator: ({ creator }) => creator || 'Quillmark',
    },
    {
      columnId: 7,
      fieldName: 'remoteLastSendAttempt',
      headerName: 'Last Reception',
      // The time belongs to the collar and not to the command, so all commands of one collar show
      // the same value. A collar that is not in the map gives undefined.
      translator: ({ idDevice }) => Translator.utcDate(collars().get(idDevice)?.lastReception),
      compactModeSize: 10,
    },
    {
      columnId: 8,
      fieldName: 'remoteSendAttempts',
      headerName: 'Attempts',
      headerHoverText: 'Number of send attempts',
      compactModeSize: 7,
    },
  ];
}
