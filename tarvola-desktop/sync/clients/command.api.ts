import type { ScheduleType } from '#common/records/enumerations/schedule';
import type {
  CommandRequestDto,
  CustomerCommandDto,
  CustomerNewRemoteCommandDto,
  OfflineCommandDto,
  RemoteDeviceCommandsDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '#common/records/schedules/command';
import type {
  ConvertedScheduleDto,
  NewScheduleTemplateDto,
  ScheduleTemplateDto,
} from '#common/records/schedules/schedule-template';
import { send, sendForOptional, sendForText } from './send';

const templates = '/web/schedule-templates';

const search =
  <Result>(path: string) =>
  ({ deviceIds, ...query }: CommandRequestDto) =>
    send<Result>('post', path, { body: deviceIds, query, isRead: true });

const askCollars =
  <Result>(operation: string) =>
  (collarIds: number[]) =>
    send<Result>('get', `/web/devices/collars/${operation}?deviceIds=${collarIds.join(',')}`);

/** Remote commands and schedule templates. */
export const CommandApi = {
  get: search<CustomerCommandDto[]>('/web/commands'),
  count: search<number>('/web/commands/count'),
  getRemote: askCollars<RemoteDeviceCommandsDto>('get-remote-device-commands'),
  getRemoteSchedules: askCollars<RemoteSchedulesDto>('get-remote-schedules'),
  getRemoteParameter: askCollars<RemoteParameterDto[]>('get-remote-parameters'),
  upload: (command: OfflineCommandDto) => sendForText('post', '/web/commands/offline', { body: command }),

  // Never repeated: when only the answer was lost, the collar would get the command twice.
  addRemoteCommand: (command: CustomerNewRemoteCommandDto) =>
    send<CustomerCommandDto>('post', '/web/commands/remote', { body: command, retry: false }),
  cancelRemoteCommand: (idCommand: number) => send('post', '/web/commands/remote/cancel', { body: idCommand }),
  validateRemoteCommand: (command: CustomerNewRemoteCommandDto) =>
    send('post', '/web/commands/remote/validate', { body: command, isRead: true }),

  getScheduleTemplates: () => send<ScheduleTemplateDto[]>('get', templates),
  addScheduleTemplate: (template: NewScheduleTemplateDto) =>
    send<ScheduleTemplateDto>('post', templates, { body: template }),
  editScheduleTemplate: (template: ScheduleTemplateDto) =>
    send<ScheduleTemplateDto>('put', templates, { body: template }),
  deleteScheduleTemplate: (id: number) => sendForOptional('delete', `${templates}/${id}`),
  scheduleFromXmlString: (
    scheduleType: ScheduleType,
    xmlStrings: string[],
    confirmDefaultSkipCountIsNotSupported?: boolean,
  ) =>
    send<ConvertedScheduleDto>('post', '/device-storage/schedules/from-xml-string', {
      body: xmlStrings,
      query: { scheduleType, confirmDefaultSkipCountIsNotSupported },
      isRead: true,
    }),
};
