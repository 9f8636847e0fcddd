import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import type { DeviceRecord, DriverDataType, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import type { Refusal } from '../../driver/protocol';
import type { Recording } from '../../motion/recording';

export type Records = Partial<Record<DriverDataType, DeviceRecord[]>>;

/** What a terminal holds for one collar. */
export interface CollarSlot {
  isLegacy?: boolean;
  records: Records;
  telemetry: TelemetryItem[];
  command: TelemetryItem[];
  schedules: ScheduleDto[];
}

/** All that a device keeps when it is unplugged. */
export interface Memory {
  hasOnlyBootloader: boolean;
  /** Milliseconds that its clock is ahead. */
  clockSkew: number;
  /** One item for each factory and each user parameter of the device type. */
  parameters: TelemetryItem[];
  schedules: ScheduleDto[];
  fence: VirtualFenceConstructionRuleDto[];
  records: Records;
  flash: Partial<Record<DriverDataType, Recording['runs']>>;
  collars: Record<number, CollarSlot>;
  dropOffs: number[];
}

export class CommandRefused extends Error {
  constructor(readonly refusal: Refusal) {
    super(refusal);
  }
}
