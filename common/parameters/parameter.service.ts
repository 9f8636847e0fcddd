/*
 * Guards the parameter codec with the rules of the catalogue and the device. On the way to a
 * device, `code` finds the parameter and its config, checks firmware, board and beacon band, then
 * encodes the value and tests the resulting bytes against the valid range. On the way back,
 * `parse` needs only the coding and a field of the right length. `parseRange` turns the limits,
 * which are kept as stored values, into display values. No state is kept between calls.
 */
import type { PcbTypeDto } from '../records/catalogue/device-type';
import type { VersionDto } from '../records/catalogue/firmware';
import type {
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '../records/catalogue/parameter';
import type { DeviceDto } from '../records/items/device';
import { Code } from './code';
import { ParameterError } from './parameter-error';
import { Parse } from './parse';
import { ParseRange, type RangeDisplay } from './parse-range';
import { Validate } from './validate';
import type { Coding } from './value-types';

export type CodecParameter = Coding &
  Pick<ParameterDto, 'id' | 'identifier' | 'subsystemId' | 'write' | 'validValueRange'>;

/**
 * The device matters only when a config sets a minimum version or the beacon frequency is written;
 * without it those checks fail, and the others still work.
 */
export interface CodecDeviceContext {
  device?: Pick<DeviceDto, 'firmwareVersionId' | 'pcbTypeId' | 'parameterDataList'>;
  parameterConfigs: readonly ParameterConfigDto[];
}

/**
 * Versions and board types may be left out as long as no config sets a minimum.
 */
export interface ParameterContext {
  parameters: readonly CodecParameter[];
  subsystems: readonly Pick<SubsystemDto, 'id' | 'identifier'>[];
  firmwareVersions?: readonly VersionDto[];
  pcbTypes?: readonly Pick<PcbTypeDto, 'id' | 'major' | 'minor'>[];
}

/** Identifiers of the beacon's parameters. */
const BEACON = { subsystem: 4, frequency: 1, minimum: 7, maximum: 8 };

/**
 * Types whose range `parseRange` can show; it refuses the others.
 */
const TYPES_WITH_RANGE: readonly Coding['value'][] = [
  'TIME_ZONE',
  'UNSIGNED_INT',
  'TIME',
  'DAYTIME',
  'DATE_TIME',
  'TIME_SPAN',
  'RANGE',
  'MESSAGE_MODE',
  'ENUMERATION',
  'PHONE',
  'STRING',
];

/** The entry of the parameter codec. A failure is thrown as its message text. */
export class ParameterService {
  /** Checks a value against the catalogue and the device, and answers the bytes to write. */
  static code(entry: ParameterDataEntry, deviceContext: CodecDeviceContext, context: ParameterContext): Uint8Array {
    const parameter = context.parameters.find(({ id }) => id === entry.parameterId);
    if (!parameter) throw ParameterError.PARAMETER_NOT_SET;
    if (!parameter.write) throw ParameterError.NOT_WRITEABLE;
    const config = ParameterService.getParameterConfig(parameter.id, deviceContext);
    ParameterService.validateCompatibility(config, deviceContext, context);
    const subsystem = context.subsystems.find(({ id }) => id === parameter.subsystemId);
    if (!subsystem) throw ParameterError.SUBSYSTEM_NOT_SET;
    // Clearing a user value stores 0xff in every byte, which a range such as 1 to 168 would
    // refuse, so both the range and the beacon check are skipped. A missing value that is not the
    // user's gets no such exemption.
    const clearsUserValue = entry.isUserData && entry.data == null;
    const isBeaconFrequency = subsystem.identifier === BEACON.subsystem && parameter.identifier === BEACON.frequency;
    if (isBeaconFrequency && !clearsUserValue) {
      ParameterService.validateBeaconFrequency(entry, parameter, deviceContext, context);
    }

    const field = Code.do(parameter, entry.data);
    // The config's range replaces the parameter's as a whole. If it has only a maximum, the
    // parameter's minimum no longer applies.
    const range = config.validValueRange ?? parameter.validValueRange;
    // Limits apply to the stored value, so this has to follow the encoding: a time span kept in
    // hours is compared with 168, not with its milliseconds.
    if (!clearsUserValue && !Validate.do(field, range, parameter.value)) throw ParameterError.VALUE_OUT_OF_RANGE;
    // Catches a parameter without a length: its field has 0 bytes, which is not equal to
    // undefined.
    if (field.length !== parameter.length) throw ParameterError.INVALID_BUFFER_LENGTH;
    return field;
  }

  /**
   * Never answers false; an invalid value throws the same message as in `code`.
   */
  static isValid(entry: ParameterDataEntry, deviceContext: CodecDeviceContext, context: ParameterContext): true {
    ParameterService.code(entry, deviceContext, context);
    return true;
  }

  static parseRange(parameter: CodecParameter, config: ParameterConfigDto): RangeDisplay {
    Validate.sameParameterId(parameter, config);
    const range = config.validValueRange ?? parameter.validValueRange;
    // Zero counts as absent here, so a range of 0 to 0 is refused as one without limits, while 0
    // to 168 passes by its maximum.
    if (range && !range.min && !range.max && !range.list && !range.bytewise) throw ParameterError.INVALID_RANGE;
    if (!TYPES_WITH_RANGE.includes(parameter.value)) throw ParameterError.RANGE_VALUETYPE_EXCEPTION;
    return ParseRange.do(parameter, range);
  }

  /** The display text, or nothing when the field holds no value. */
  static parse(parameter: Coding, field: ArrayLike<number>): string | undefined {
    if (field.length !== parameter.length) throw ParameterError.INVALID_BUFFER_LENGTH;
    // The copy lets plain arrays and Buffers in alike. Only a missing result stays undefined; a
    // decoded 0 still becomes the text 0.
    return Parse.do(parameter, Uint8Array.from(field))?.toString();
  }

  /**
   * Exactly one config must match. Two for the same parameter are refused like none, since nothing
   * tells which should apply.
   */
  static getParameterConfig(parameterId: string, { parameterConfigs }: CodecDeviceContext): ParameterConfigDto {
    const configs = parameterConfigs.filter((config) => config.parameterId === parameterId);
    if (configs.length !== 1) throw ParameterError.PARAMETER_CONFIG_NOT_SET;
    return configs[0];
  }

  static validateCompatibility(
    { minFirmwareVersion, minPcbTypeId }: ParameterConfigDto,
    { device }: CodecDeviceContext,
    { firmwareVersions, pcbTypes }: ParameterContext,
  ): void {
    if (minFirmwareVersion) {
      // An unknown version or a missing device gives undefined, which `Validate.firmware` answers
      // with a request for the device's firmware.
      const firmware = firmwareVersions?.find(({ id }) => id === device?.firmwareVersionId);
      Validate.firmware(minFirmwareVersion, firmware);
    }
    if (minPcbTypeId) {
      // Both ids are looked up in the same list. An unknown minimum is an error of its own,
      // whereas an unknown board is left to `Validate.pcbType` to report.
      const [minimum, board] = [minPcbTypeId, device?.pcbTypeId].map((id) => pcbTypes?.find((type) => type.id === id));
      if (!minimum) throw ParameterError.PCB_TYPE_NOT_SET;
      Validate.pcbType(minimum, board);
    }
  }

  /** Each beacon is tuned for a band, whose limits the device holds in two parameters of their own. */
  static validateBeaconFrequency(
    { data }: ParameterDataEntry,
    { subsystemId }: CodecParameter,
    { device }: CodecDeviceContext,
    { parameters }: ParameterContext,
  ): void {
    const [minimum, maximum] = [BEACON.minimum, BEACON.maximum].map((identifier) => {
      // The limits must come from the subsystem of the frequency itself, because another one may
      // use the same identifiers.
      const limit = parameters.find((other) => other.identifier === identifier && other.subsystemId === subsystemId);
      return limit && device?.parameterDataList?.find(({ parameterId }) => parameterId === limit.id)?.data;
    });
    if (!minimum) throw ParameterError.MIN_BEACON_FREQUENCY_PARAMETER_NOT_SET;
    if (!maximum) throw ParameterError.MAX_BEACON_FREQUENCY_PARAMETER_NOT_SET;
    // Compared as numbers, since as text 99 would come after 150. Both limits are inclusive, and a
    // missing frequency fails in `toFloat`.
    const [lowest, highest, frequency] = [minimum, maximum, data].map((text) => Code.toFloat(text));
    if (frequency < lowest) throw `Beacon Frequency has to be bigger than ${minimum}`;
    if (frequency > highest) throw `Beacon Frequency has to be less than ${maximum}`;
  }
}
