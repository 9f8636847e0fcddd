/*
 * Passes the driver module's options on as pairs of a key and a text, and switches the logs of the
 * shell's own transports beside them. What is meant for the module is looked up in Assembly at the
 * time of each call, so a setting made before linking goes to a default and is lost.
 */
import { JSONConvert } from '../calls/json-convert';
import { setBleBridgeLog } from '../transports/bluetooth/bridge-log';
import { setHandleLog } from '../transports/handle-log';
import { Assembly } from './assembly';

export type DriverLogger = (text: string) => void;

export function driverSettings(key: string, value: number | boolean): void {
  Assembly.Internals.DriverSettings(key, String(value));
}

/**
 * Ties a key to a setter: amount('RF_CONNECT_TIMEOUT')(30) sends that key with the text 30.
 */
const amount = (key: string) => (value: number) => driverSettings(key, value);
const toggle = (key: string) => (isOn: boolean) => driverSettings(key, isOn);

export const DriverConfig = {
  /** Seconds. */
  rfConnectTimeout: amount('RF_CONNECT_TIMEOUT'),
  binDownloadBlockAmount: amount('DOWNLOAD_BLOCK_SIZE'),
  serializedDownloadBlockAmount: amount('SERIALIZED_BLOCK_SIZE'),

  mapMemory(configuration: { Memory: { initial: number; maximum: number }; env: object | null }): string | null {
    return Assembly.Internals.MapMemory(JSONConvert.serialize(configuration));
  },

  setLibraryDefaults(access: { isUser: boolean; standAlone: boolean }, environment: object | null, isFactory: boolean) {
    Assembly.Internals.SetLibraryDefaults(JSONConvert.serialize(access), JSONConvert.serialize(environment), isFactory);
  },

  setMaxTimeout: (timeout: number) => Assembly.Internals.SetMaxTimeout(timeout),
};

export const LoggerConfig = {
  enabled: toggle('LOGGING_ENABLED'),
  logCap_RxTx: amount('LOG_BYTE_CAP'),
  enableDriverLog: toggle('LOG_DRIVER'),
  enableTraceLog: toggle('LOG_TRACE'),
  enablePerformanceLog: toggle('LOG_PERFORMANCE'),
  enableCommandLog: toggle('LOG_COMMAND_ARRAY'),
  enableDeserializerLog: toggle('LOG_FIELD_DESERIALIZATION'),
  enableHandleLog: setHandleLog,
  enableNativeBleLog: setBleBridgeLog,

  // Without a logger a silent function goes in, so an earlier logger is dropped too.
  setLogger(logger: DriverLogger = () => undefined): void {
    Assembly.Imports.LogEvent = logger;
  },
};
