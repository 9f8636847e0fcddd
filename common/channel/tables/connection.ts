/*
 * Describes how devices and sticks are listed, read, written and watched, as four tables of
 * signatures. Two tables hold calls, which name a device by its `DeviceReference`; the two whose
 * names begin with `on` hold listeners, which return nothing and receive what happened as
 * arguments. Progress and motion samples reach listeners together with the device reference, so a
 * receiver can match them to the device it called for.
 */
import type { ParameterDataEntry } from '../../records/catalogue/parameter';
import type { DeviceConnection, DeviceReference } from '../../records/devices/connection';
import type { ActiveDownload, AvailableDataEntry, LiveMotionSample } from '../../records/devices/device-data';
import type { DeviceDataType } from '../../records/enumerations/connection';
import type { MotionDataType } from '../../records/enumerations/motion';
import type { ScheduleType } from '../../records/enumerations/schedule';
import type { SuccessResult } from '../../records/result';
import type { ScheduleDto } from '../../records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '../../records/schedules/virtual-fence';
import { type } from '../placeholder';

/**
 * The shape of calls that need nothing but the device. Entries of both `connection` and
 * `connectionCall` use it, so an argument added here changes reloading, resetting, deleting and
 * the firmware calls at once.
 */
type DeviceAction = (connection: DeviceReference) => SuccessResult;

/**
 * Parameters, schedules and virtual fences each have a call to write and one to reset. Resetting a
 * schedule also needs the schedule type, which is why it cannot be a `DeviceAction`. The stick
 * getters answer counts, not lists.
 */
export const connection = () => ({
  getDevices: type<() => DeviceConnection[]>(),
  getActiveDownloads: type<() => ActiveDownload[]>(),
  getBluetoothSticks: type<() => number>(),
  getRFSticks: type<() => number>(),
  connectRfDevice: type<() => SuccessResult>(),
  reloadDevice: type<DeviceAction>(),
  writeParameter: type<(connection: DeviceReference, values: ParameterDataEntry[]) => SuccessResult>(),
  resetParameter: type<DeviceAction>(),
  writeSchedule: type<(connection: DeviceReference, schedule: ScheduleDto) => SuccessResult>(),
  resetSchedule: type<(connection: DeviceReference, scheduleType: ScheduleType) => SuccessResult>(),
  writeVirtualFence:
    type<(connection: DeviceReference, fenceRules: VirtualFenceConstructionRuleDto[]) => SuccessResult>(),
  resetVirtualFence: type<DeviceAction>(),
  loadDevice: type<DeviceAction>(),
  deleteData: type<DeviceAction>(),
  startNativeBleScan: type<() => SuccessResult>(),
  stopNativeBleScan: type<() => SuccessResult>(),
  isNativeBleAvailable: type<() => boolean>(),
  isNativeBleOn: type<() => boolean>(),
});

/**
 * Listeners get the whole `DeviceConnection`, while calls take a `DeviceReference`.
 */
type DeviceListener = (connection: DeviceConnection) => void;
/**
 * Connecting and disconnecting share this shape, so the argument alone does not tell a listener
 * which of the two took place.
 */
type StickListener = (numberOfSticks: number) => void;

/**
 * `onDeviceLoading` has its own signature because its record is optional; a `DeviceListener` may
 * rely on getting one. The two native Bluetooth listeners carry separate flags, as
 * `isNativeBleAvailable` and `isNativeBleOn` do.
 */
export const onConnection = () => ({
  /** Without a record when loading has ended and no device came of it. */
  onDeviceLoading: type<(connection?: DeviceConnection) => void>(),
  onDeviceConnect: type<DeviceListener>(),
  onDeviceReload: type<DeviceListener>(),
  onBluetoothStickConnect: type<StickListener>(),
  onRFStickConnect: type<StickListener>(),
  onDeviceDisconnect: type<DeviceListener>(),
  onBluetoothStickDisconnect: type<StickListener>(),
  onRFStickDisconnect: type<StickListener>(),
  onBluetoothLost: type<DeviceListener>(),
  onBluetoothFound: type<DeviceListener>(),
  onNativeBleAvailabilityChange: type<(isAvailable: boolean) => void>(),
  onNativeBleTurned: type<(isOn: boolean) => void>(),
});

/**
 * `readData` can answer `undefined`, so a caller has to allow for a read that gives no entry.
 * `cancel` names the device but no operation.
 */
export const connectionCall = () => ({
  readData:
    type<
      (connection: DeviceReference, dataType: DeviceDataType, forceUpload?: boolean) => AvailableDataEntry | undefined
    >(),
  updateFirmware: type<DeviceAction>(),
  downgradeFirmwareDev: type<DeviceAction>(),
  /** Answers when the monitor has been cancelled. */
  motionMonitor: type<(connection: DeviceReference, dataType: MotionDataType) => LiveMotionSample[]>(),
  cancel: type<(connection: DeviceReference, noThrow?: boolean) => void>(),
});

/**
 * The arguments are positional: to name a collar without an amount, a sender passes `undefined`
 * for the amount and the time left. The device comes first in `onProgress` but second in
 * `onMotionData`.
 */
export const onConnectionCall = () => ({
  /** Reads add the amount and the time left; terminal downloads also name the collar and the data type. */
  onProgress:
    type<
      (
        connection: DeviceReference,
        percent: number,
        amount?: number,
        estimatedTimeLeftInSecs?: number,
        collarId?: number,
        dataType?: DeviceDataType,
      ) => void
    >(),
  onMotionData: type<(sample: LiveMotionSample, connection: DeviceReference, dataType: MotionDataType) => void>(),
});
