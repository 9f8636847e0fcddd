import type { CallToken } from '../../contract/driver-result';
import type { DeviceTarget, DeviceTelemetry, ParameterRequest, TelemetryItem } from '../../contract/records';
import { Assembly } from '../../host/assembly';
import { JSONConvert } from '../json-convert';
import { Wrappers } from '../wrappers';

const { ParameterExports } = Assembly.Exports;
const { serialize, identity } = JSONConvert;

const readSide = (isFactory: boolean) => (device: DeviceTarget) =>
  Wrappers.any<TelemetryItem[]>(device, (token) => ParameterExports.ReadTelemetry(token, isFactory));

export const parameterCalls = {
  /** The first item of the answer is the parameter asked for. */
  readParameter: (device: DeviceTarget, request: ParameterRequest) =>
    Wrappers.any<TelemetryItem[]>(device, (token) => ParameterExports.ReadParameter(token, serialize(request))),

  /** For a "UHF" device this is also what makes the radio connection. */
  readDeviceTelemetry: (device: DeviceTarget) =>
    Wrappers.any<DeviceTelemetry>(device, ParameterExports.ReadDeviceTelemetry),

  readFactoryTelemetry: readSide(true),
  readUserTelemetry: readSide(false),

  writeParameter(device: DeviceTarget, items: TelemetryItem[], validateWritten = true) {
    const write = (token: CallToken) =>
      ParameterExports.WriteParameter(serialize(token), serialize(items), validateWritten);
    return Wrappers.createCall(device, write, (): TelemetryItem[] => [], identity);
  },

  resetUserParameter: (device: DeviceTarget) =>
    Wrappers.any(device, ParameterExports.ResetUserParameter, (data) => data),
};
