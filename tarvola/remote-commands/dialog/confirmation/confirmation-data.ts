import type {
  ParameterCategoryDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { CollarDto } from '#common/records/items/device';
import type { ScheduleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';
import type { FenceRules } from '#web/map/virtual-fence/fence-rules';
import type { CameraFormatOption } from '../../schedules/cameras-format.service';

/** What is about to be sent to devices or written to them. */
export interface RemoteCommandConfirmationData {
  selectedCollarIds?: readonly number[];
  collars?: readonly Pick<CollarDto, 'id' | 'comType' | 'dataPlan'>[];
  /** It goes to the cloud, as a remote command. */
  isRemote?: boolean;
  isGsmSelected?: boolean;
  isAdmin?: boolean;

  parameterDataList?: readonly ParameterDataEntry[];
  schedules?: readonly ScheduleDto[];
  /** An empty list removes the fences. */
  virtualFenceConstructionRules?: FenceRules;

  /** What the devices hold now: only that is said to be overwritten. Absent means that it is not known. */
  initialScheduleTypes?: readonly ScheduleType[];
  initialHasVirtualFence?: boolean;

  parameters?: readonly ParameterDto[] | null;
  categories?: readonly ParameterCategoryDto[] | null;
  subsystems?: readonly SubsystemDto[] | null;
  videoFormatsOptions?: CameraFormatOption[];
  photoFormatsOptions?: CameraFormatOption[];
}

const hourSeconds = 3600;

/** A rule with the device's default skip count is taken to skip nothing, which errs on the side of warning. */
function reportsHourly({ skipCount, sequences }: ScheduleRuleDto): boolean {
  return !!sequences?.some(({ fixRate }) => fixRate && fixRate * ((skipCount ?? 0) + 1) <= hourSeconds);
}

export function risksAirtimeCharges({ schedules, collars, selectedCollarIds }: RemoteCommandConfirmationData): boolean {
  const receivers = (collars ?? []).filter(({ id }) => selectedCollarIds?.includes(id));
  return (
    receivers.some(({ comType }) => comType === 'IRIDIUM') &&
    receivers.some(({ dataPlan }) => dataPlan === 'THREE_KBYTE' || dataPlan === 'POOLED_THREE_KBYTE') &&
    !!schedules?.some(({ rules }) => rules?.some(reportsHourly))
  );
}

export function changesVisibility({ parameterDataList, parameters }: RemoteCommandConfirmationData): boolean {
  return !!parameters?.some(
    ({ id, value, name }) =>
      value === 'FLAGS' &&
      name === 'Visibility Flags' &&
      parameterDataList?.some(({ parameterId }) => parameterId === id),
  );
}
