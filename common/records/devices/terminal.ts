import type { ParameterDataEntry } from '../catalogue/parameter';
import type { ScheduleDto } from '../schedules/schedule';
import type { AvailableDataEntry } from './device-data';

/** A device stored in a handheld terminal. A drop-off carries only `type` and `deviceId`. */
export interface TerminalEntry {
  type: 'collar' | 'dropOff';
  deviceId: number;
  isLegacy?: boolean;
  availableData?: AvailableDataEntry[];
  /** The collar's telemetry. */
  parameterDataList?: ParameterDataEntry[];
  /** The parameter command that waits for the collar. */
  writeParameterCommand?: ParameterDataEntry[];
  schedules?: ScheduleDto[];
}
