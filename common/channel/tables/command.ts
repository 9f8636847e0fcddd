/*
 * Lists the calls about schedules, parameters and commands for collars, as one table of function
 * signatures. Each entry passes its signature to `type` as a type argument, so arguments and
 * results are fixed here and behaviour is not. The remote getters take a list of collar ids.
 * Adding and validating a remote command take the same record, so one value can go to both, while
 * cancelling needs only the command's number.
 */
import type { ScheduleType } from '../../records/enumerations/schedule';
import type {
  CommandRequestDto,
  CustomerCommandDto,
  CustomerNewRemoteCommandDto,
  RemoteDeviceCommandsDto,
  RemoteParameterDto,
  RemoteSchedulesDto,
} from '../../records/schedules/command';
import type {
  ConvertedScheduleDto,
  ScheduleTemplateDto,
  ScheduleTemplateInputDto,
  ScheduleTemplateUpdateDto,
} from '../../records/schedules/schedule-template';
import { type } from '../placeholder';

/**
 * Callers have to narrow the `unknown` results of cancelling and validating before they use them.
 * Template ids are strings, while command ids are numbers.
 */
export const command = () => ({
  getRemoteSchedules: type<(collarIds: number[]) => RemoteSchedulesDto>(),
  getRemoteParameter: type<(collarIds: number[]) => RemoteParameterDto[]>(),
  getRemote: type<(collarIds: number[]) => RemoteDeviceCommandsDto>(),
  get: type<(params: CommandRequestDto) => CustomerCommandDto[]>(),
  count: type<(params: CommandRequestDto) => number>(),
  getScheduleTemplates: type<() => ScheduleTemplateDto[]>(),
  addScheduleTemplate: type<(template: ScheduleTemplateInputDto) => ScheduleTemplateDto>(),
  editScheduleTemplate: type<(template: ScheduleTemplateUpdateDto) => ScheduleTemplateDto>(),
  deleteScheduleTemplate: type<(id: string) => void>(),
  scheduleFromXmlString:
    type<
      (
        scheduleType: ScheduleType,
        xmlStrings: string[],
        confirmDefaultSkipCountIsNotSupported?: boolean,
      ) => ConvertedScheduleDto
    >(),
  addRemoteCommand: type<(command: CustomerNewRemoteCommandDto) => CustomerCommandDto>(),
  cancelRemoteCommand: type<(idCommand: number) => unknown>(),
  validateRemoteCommand: type<(command: CustomerNewRemoteCommandDto) => unknown>(),
});
