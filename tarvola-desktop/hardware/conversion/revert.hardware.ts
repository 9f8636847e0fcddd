/*
 * Translates the application's records into what the driver takes: device references, names of
 * data and motion types, and encoded parameter values. Whatever starts from a connection record
 * passes through `connectionToDevice`, where an identity noted in `adapterIdentities` goes before
 * the record's own fields. The names are plain table lookups, whereas encoding a parameter first
 * queries the catalogue for its configuration. `onDevice` and `call` work as adapters, which fit a
 * handler and a piece of work into the shapes of a driver callback and a driver call.
 */
import { ErrorEnum } from '#common/error.enum';
import { ParameterService } from '#common/parameters/parameter.service';
import type { ParameterDataEntry, ParameterDto } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { ConnectionType, DeviceDataType } from '#common/records/enumerations/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { Check } from '#desktop/database/checks/check';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type {
  CommType,
  DeviceReference,
  DriverDataType,
  DriverMotionType,
  HardwareDevice,
  ParameterRequest,
  TelemetryItem,
} from '#desktop/hardwareInterop/contract/records';
import { errorMessage } from '#desktop/support/failures/failure-text';
import type { DeviceIdentity } from '../device-identity';
import type { DriverCall } from '../driver-call';
import type { ConnectionContext } from '../queries/device-queries';
import { QueryHardware } from '../query.hardware';
import { ConvertHardware } from './convert.hardware';
import { DRIVER_NAMES } from './data-type-names';
import { PRODUCT_TYPES } from './product-types';
import { adapterIdentities } from './provisional-address';

/**
 * UART and UHF share one driver type, so a connection type cannot be told back from its
 * `CommType`.
 */
const COMM_TYPES: Record<ConnectionType, CommType> = {
  BLUETOOTH: 'BLE',
  UHF: 'UHF',
  UART: 'UHF',
  USB: 'USB',
  NATIVE_BLUETOOTH: 'nBLE',
};

const MOTION_NAMES: Record<MotionDataType, DriverMotionType> = { ACC: 'ACC', MAG: 'MAG' };

/** The codec finds a device's firmware and board by id, which those that the catalogue lacks do not have. */
const withId = <Reported extends { id?: string }>(reported?: Reported) =>
  reported && { ...reported, id: reported.id ?? 'reported' };

/** The first stage of a device operation: the application's records in the form that the driver takes. */
export class RevertHardware {
  /**
   * `category` carries both raw identifiers even when `deviceType` finds no product and leaves
   * `type` undefined.
   */
  static device(device: DeviceIdentity): DeviceReference {
    const { id, deviceClassIdentifier, deviceTypeIdentifier, connectionType } = device;
    return {
      deviceContext: {
        deviceID: id,
        category: [deviceClassIdentifier, deviceTypeIdentifier],
        commType: RevertHardware.commType(connectionType),
        type: RevertHardware.deviceType(deviceClassIdentifier, deviceTypeIdentifier),
      },
    };
  }

  /**
   * Only the low byte of the type identifier picks the product, so 0x0103 and 0x0003 find the same
   * entry of a class. An unknown class or type yields undefined instead of an error, and a missing
   * identifier counts as 0.
   */
  static deviceType(deviceClassIdentifier = 0, deviceTypeIdentifier = 0): string | undefined {
    return PRODUCT_TYPES[deviceClassIdentifier]?.[deviceTypeIdentifier & 0xff];
  }

  /** The identity under which the driver knows the record's device. */
  static connectionToDevice(connection: DeviceConnection): DeviceIdentity {
    // The map goes by the record object itself, so a copy of a connection loses its provisional
    // identity and is addressed by `deviceId`. When an identity is noted, the record's type and
    // class are not looked at.
    return (
      adapterIdentities.get(connection) ?? {
        id: connection.deviceId,
        deviceTypeIdentifier: Check.found(connection.deviceType).identifier,
        deviceClassIdentifier: Check.found(connection.deviceClass).identifier,
        connectionType: connection.type,
      }
    );
  }

  static connection(connection: DeviceConnection): DeviceReference {
    return RevertHardware.device(RevertHardware.connectionToDevice(connection));
  }

  static commType(connectionType: ConnectionType): CommType {
    return COMM_TYPES[connectionType];
  }

  /** A type that the driver has no name for travels as positions. */
  static deviceData(dataType: DeviceDataType): DriverDataType {
    return DRIVER_NAMES.get(dataType) ?? 'GPS';
  }

  /**
   * Tells a real name from the fallback, since the `GPS` that `deviceData` answers can be either.
   */
  static hasDriverName(dataType: DeviceDataType): boolean {
    return DRIVER_NAMES.has(dataType);
  }

  /**
   * Keeps length and order, so several types without a driver name yield `GPS` several times.
   */
  static availableData(availableData: readonly AvailableDataEntry[]): DriverDataType[] {
    return availableData.map(({ type }) => RevertHardware.deviceData(type));
  }

  static motionData(dataType: MotionDataType): DriverMotionType {
    return MOTION_NAMES[dataType];
  }

  static parameter(parameter: Required<Pick<ParameterDto, 'subsystemIdentifier' | 'identifier'>>): ParameterRequest {
    return { subsystem: parameter.subsystemIdentifier, parameter: parameter.identifier };
  }

  /**
   * The entries are encoded side by side but answered in their own order. One failure rejects the
   * whole, so no partial list comes out.
   */
  static parameters(entries: readonly ParameterDataEntry[], context: ConnectionContext): Promise<TelemetryItem[]> {
    return Promise.all(entries.map((entry) => RevertHardware.parameterData(entry, context)));
  }

  /** Checks one value against the catalogue and the device, and encodes it. */
  static async parameterData(entry: ParameterDataEntry, context: ConnectionContext): Promise<TelemetryItem> {
    const config = await QueryHardware.getParameterConfig(entry.parameterId, Check.found(context.deviceType).id);
    const minPcbType = await QueryHardware.getMinPcbType(config.minPcbTypeId);
    const { parameter } = config;
    // Refuses before anything is encoded, and throws the bare enum value.
    if (entry.isUserData && !parameter.isAvailableAsUserParameter) throw ErrorEnum.NOT_AVAILABLE_AS_USERPARAMETER;

    const bounds = UtilHardware.isBeaconFrequency(parameter) ? await QueryHardware.getBeaconFrequencyParameter() : [];
    // The codec gets the ids in `device` and the records in the lists below, so both must come
    // from this one result. Firmware without an id is then `reported` on both sides, and with no
    // firmware the id is undefined and the list empty.
    const firmware = withId(context.firmwareVersion);
    const board = withId(context.pcbType);
    const bytes = ParameterService.code(
      entry,
      {
        device: { ...context.device, firmwareVersionId: firmware?.id, pcbTypeId: board?.id },
        parameterConfigs: [config.toDto()],
      },
      {
        parameters: [parameter.toDto(), ...bounds],
        firmwareVersions: firmware ? [firmware] : [],
        pcbTypes: [minPcbType, board].filter((type) => type !== undefined),
        subsystems: [parameter.subsystem],
      },
    );
    // Encoding uses the catalogue's own subsystem. Only the address that is sent along switches to
    // the user subsystem.
    const { identifier } = parameter.subsystem;
    return {
      parameter: parameter.identifier,
      subsystem: entry.isUserData ? UtilHardware.toUserSubsystem(identifier) : identifier,
      value: [...bytes],
    };
  }

  /**
   * `productID` carries the device's id and `vendorID` its type identifier, so two devices of one
   * type differ in `productID` alone.
   */
  static bleDevice({ id, deviceTypeIdentifier }: Pick<DeviceIdentity, 'id' | 'deviceTypeIdentifier'>): HardwareDevice {
    return {
      productID: id,
      vendorID: deviceTypeIdentifier,
      commType: 'nBLE',
      serialNumber: '',
      productType: 'OrbethCollar',
    };
  }

  static bleConnection(connection: DeviceConnection): HardwareDevice {
    return RevertHardware.bleDevice(RevertHardware.connectionToDevice(connection));
  }

  static onDevice(on: (devices: DeviceIdentity[]) => void): (devices: DeviceReference[]) => void {
    return (devices) => on(ConvertHardware.devices(devices));
  }

  /** Lets work of the shell's own run like a driver call, though without status and without a way to cancel it. */
  static call<Data>(work: () => Promise<Data>): DriverCall<Data> {
    return {
      async call() {
        try {
          // The `await` must stay inside the `try`: if the promise were returned as it is, a
          // rejection would pass the `catch` and `call` would reject.
          return { failed: false, data: await work() };
        } catch (failure) {
          return { failed: true, error: { message: errorMessage(failure) } };
        }
      },
      cancel: () => undefined,
      subscribeDeviceStatus: () => undefined,
    };
  }
}
