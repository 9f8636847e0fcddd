import type { DeviceContext, DeviceStatus, StoredSchedule, TelemetryItem } from '../contract/records';

/** Reads what the module sent. The module's contract vouches for the type; nothing checks it. */
export type Conversion<Value> = (data: unknown) => Value;

type MaybeWrapped = DeviceContext & { deviceContext?: DeviceContext };

function maybeParse<Value = unknown>(data: unknown): Value {
  return typeof data === 'string' ? JSON.parse(data) : (data as Value);
}

function array<Value>(convert: Conversion<Value>): Conversion<Value[]> {
  return (data) => maybeParse<unknown[]>(data).map((element) => convert(element));
}

function byteArray(text: unknown): Uint8Array {
  const isBase64 = typeof text === 'string' && text.length % 4 === 0 && !/[^\w+/]|_/.test(text.replace(/==?$/, ''));
  if (!isBase64) throw new TypeError('Expected base64 text');
  return Buffer.from(text, 'base64');
}

function deviceIdentifier(data: unknown): DeviceContext {
  const record = maybeParse<MaybeWrapped>(data);
  return record.deviceContext ?? record;
}

/** The conversions for everything that crosses to or from the driver module. */
export const JSONConvert = {
  serialize: (value: unknown): string => JSON.stringify(value),
  maybeParse,
  identity: maybeParse,
  identityConstructor: <Value>(): Conversion<Value> => maybeParse,
  array,
  dataContent: array(maybeParse<unknown>),
  byteArray,
  fromByteArray: (bytes: Uint8Array): string => Buffer.from(bytes).toString('base64'),
  deviceIdentifier,
  deviceList: array(deviceIdentifier),

  /** Unlike `identity` it refuses a record that is not wrapped in JSON text. */
  read<Value>(data: unknown): Value {
    if (typeof data === 'object' && data !== null) throw new TypeError('Expected JSON text');
    return maybeParse(data);
  },

  storedTerminalSchedule(data: unknown): StoredSchedule {
    const record = maybeParse<StoredSchedule>(data);
    return record.schedule ? { ...record, schedule: maybeParse(record.schedule) } : record;
  },

  parameterValue(data: unknown): TelemetryItem {
    const record = maybeParse<TelemetryItem>(data);
    return { ...record, value: [...byteArray(record.value)] };
  },

  deviceStatus(data: unknown): DeviceContext & DeviceStatus {
    return { ...deviceIdentifier(data), status: maybeParse<DeviceStatus>(data).status };
  },
};
