/*
 * Sends requests about device commands and schedule templates to the cloud and hands back typed
 * answers. Most reads come from two builders that fix the path first and take the request later.
 * Uploading an offline command and adding a template each carry a search, by which an earlier
 * attempt with a lost answer can be recognised. The calls for remote commands and the edit of a
 * template carry none.
 */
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
  ScheduleTemplateDto,
  ScheduleTemplateInputDto,
  ScheduleTemplateUpdateDto,
} from '#common/records/schedules/schedule-template';
import { createOnce } from './create-once';
import { pathPart, send, sendDeletion, sendForList, sendForMade, sendForText } from '../rest/send';

const templates = '/web/schedule-templates';

const getScheduleTemplates = () => sendForList<ScheduleTemplateDto>('get', templates);

/**
 * The device ids travel as the body and the rest of the request as the query, so a long list of
 * devices does not lengthen the address. With deviceIds [7, 8], page 0 and count 5, the body is
 * [7, 8] and the query holds page and count.
 */
const search =
  <Result>(path: string, sendFor = send<Result>) =>
  ({ deviceIds, ...query }: CommandRequestDto) =>
    sendFor('post', path, { body: deviceIds, query, isRead: true });

/**
 * The ids go into the address, joined by commas: [7, 9] ends in ?deviceIds=7,9.
 */
const askCollars =
  <Result>(operation: string, sendFor = send<Result>) =>
  (collarIds: number[]) =>
    sendFor('get', `/web/devices/collars/${operation}?deviceIds=${collarIds.join(',')}`);

const get = search('/web/commands', sendForList<CustomerCommandDto>);

/** The cloud's times may lack the closing "Z". */
const timeOf = ({ sendToDeviceTime }: OfflineCommandDto) => Date.parse((sendToDeviceTime ?? '').replace(/Z?$/, 'Z'));

/** Finds what an earlier attempt to report the command has left, which is among the device's latest. */
async function findMade(sent: OfflineCommandDto): Promise<string | undefined> {
  const { idDevice, deviceClassWithOwnIdPool } = sent;
  // Only the five commands inserted last are read. An earlier report that has five newer commands
  // above it counts as not found.
  const newest = { page: 0, count: 5, orderBy: 'insertTs', orderDirection: 'desc' } as const;
  const commands = await get({ ...newest, deviceClassWithOwnIdPool, deviceIds: [idDevice] });
  // Both times go through timeOf, so one that ends in 10:00:00 matches one that ends in 10:00:00Z.
  const made = commands.find(
    (command) => timeOf(command) === timeOf(sent) && command.readoutCommand === sent.readoutCommand,
  );
  // The id becomes text, because upload goes through sendForText and the search has to yield the
  // same kind of result.
  return made && String(made.idCommand);
}

/** Remote commands and schedule templates. */
export const CommandApi = {
  get,
  count: search<number>('/web/commands/count'),
  getRemote: askCollars<RemoteDeviceCommandsDto>('get-remote-device-commands'),
  getRemoteSchedules: askCollars<RemoteSchedulesDto>('get-remote-schedules'),
  getRemoteParameter: askCollars('get-remote-parameters', sendForList<RemoteParameterDto>),
  findMade,
  upload: (command: OfflineCommandDto) =>
    sendForText('post', '/web/commands/offline', { body: command, findMade: () => findMade(command) }),

  // Never repeated: when only the answer was lost, the collar would get the command twice.
  addRemoteCommand: (command: CustomerNewRemoteCommandDto) =>
    sendForMade<CustomerCommandDto>('/web/commands/remote', { body: command, retry: false }),
  cancelRemoteCommand: (idCommand: number) => send('post', '/web/commands/remote/cancel', { body: idCommand }),
  // Takes the same body as addRemoteCommand, but goes out as a read and without the ban on
  // repeating.
  validateRemoteCommand: (command: CustomerNewRemoteCommandDto) =>
    send('post', '/web/commands/remote/validate', { body: command, isRead: true }),

  getScheduleTemplates,
  // The template is matched by its name, but only among those that have joined the list since
  // createOnce first read it. An older template of the same name is therefore not taken for the
  // new one.
  addScheduleTemplate: (template: ScheduleTemplateInputDto) =>
    createOnce(
      template,
      getScheduleTemplates,
      (joined) => joined.find(({ templateName }) => templateName === template.templateName),
      (findMade) => sendForMade<ScheduleTemplateDto>(templates, { body: template, findMade }),
    ),
  editScheduleTemplate: (template: ScheduleTemplateUpdateDto) =>
    send<ScheduleTemplateDto>('put', templates, { body: template }),
  deleteScheduleTemplate: (id: string) => sendDeletion(`${templates}/${pathPart(id)}`),
  // The XML texts are the body and the options go into the query. It is a POST, yet marked as a
  // read.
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
