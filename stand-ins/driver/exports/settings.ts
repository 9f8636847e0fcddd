import type { DriverExports } from '#desktop/hardwareInterop/contract/driver-module';
import type { DeviceTelemetry, ParameterRequest, TelemetryItem } from '#desktop/hardwareInterop/contract/records';
import { deviceOperation } from '../connection';
import { DriverFailure } from '../failure';
import type { Runtime } from '../runtime';

const FIRMWARE_PIECE = 4096;
const CLOCK: ParameterRequest = { subsystem: 1, parameter: 5 };

const isSame = (one: ParameterRequest, other: ParameterRequest) =>
  one.subsystem === other.subsystem && one.parameter === other.parameter;

function find({ factory, user }: DeviceTelemetry, request: ParameterRequest): TelemetryItem {
  const item = [...factory, ...user].find((candidate) => isSame(candidate, request));
  if (!item) throw new DriverFailure('notSupported');
  return item;
}

export function parameterExports(runtime: Runtime): DriverExports['ParameterExports'] {
  return {
    ReadDeviceTelemetry: deviceOperation(runtime, ({ ask }) => ask('readTelemetry')),
    ReadTelemetry: deviceOperation(
      runtime,
      async ({ ask }, isFactory) => (await ask('readTelemetry'))[isFactory ? 'factory' : 'user'],
    ),
    ReadParameter: deviceOperation(runtime, async ({ ask }, request) => [
      find(await ask('readTelemetry'), JSON.parse(request)),
    ]),
    ResetUserParameter: deviceOperation(runtime, ({ ask }) => ask('resetUserParameters')),

    WriteParameter: deviceOperation(runtime, async ({ ask }, text, validateWritten) => {
      const items: TelemetryItem[] = JSON.parse(text);
      await ask('writeParameters', items);
      if (!validateWritten) return;
      const telemetry = await ask('readTelemetry');
      const differs = (item: TelemetryItem) =>
        !isSame(item, CLOCK) && String(find(telemetry, item).value) !== String(item.value);
      if (items.some(differs)) throw new DriverFailure('notWritten');
    }),
  };
}

export function scheduleExports(runtime: Runtime): DriverExports['ScheduleExports'] {
  return {
    ReadSchedule: deviceOperation(runtime, async ({ ask }, type, isUser) => {
      const schedule = await ask('readSchedule', type, isUser);
      if (!schedule) throw new DriverFailure('noSchedule');
      return JSON.stringify(schedule);
    }),
    WriteSchedule: deviceOperation(runtime, ({ ask }, schedule) => ask('writeSchedule', JSON.parse(schedule))),
    ClearSchedule: deviceOperation(runtime, ({ ask }, type, isUser) => ask('clearSchedule', type, isUser)),
    ReadVFPolygon: deviceOperation(runtime, async ({ ask }) => JSON.stringify(await ask('readFence'))),
    WriteVFPolygon: deviceOperation(runtime, ({ ask }, rules) => ask('writeFence', JSON.parse(rules))),
    ClearVFPolygonSchedule: deviceOperation(runtime, ({ ask }) => ask('writeFence', [])),
  };
}

export function firmwareExports(runtime: Runtime): DriverExports['FirmwareExports'] {
  return {
    FlashFirmware: deviceOperation(runtime, async ({ ask, notify }, firmware) => {
      const image = Buffer.from(firmware, 'base64');
      const report = (current: number) => notify('UploadProgress', { start: 0, current, end: image.length });
      for (let offset = 0; offset < image.length; offset += FIRMWARE_PIECE) {
        await ask('writeFirmware', offset, image.subarray(offset, offset + FIRMWARE_PIECE));
        report(offset);
      }
      await ask('startFirmware');
      report(image.length);
    }),
  };
}
