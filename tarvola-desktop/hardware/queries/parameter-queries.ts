/*
 * Finds parameters and their configurations in the local database. A configuration ties a
 * parameter to a device type and may name a minimum board and firmware. The parameter lists for a
 * device are all built on getParameterConfigs, which drops what the given board or firmware is too
 * old for; the other methods then narrow that list by user access or by use as a user parameter,
 * or turn it into kinds of data.
 */
import { ErrorEnum } from '#common/error.enum';
import type { PcbIdentity } from '#common/records/catalogue/device-type';
import type { Version } from '#common/records/catalogue/firmware';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { Check } from '#desktop/database/checks/check';
import { PcbTypeEntity } from '#desktop/database/entities/catalogue/pcb-type.entity';
import { ParameterConfigEntity } from '#desktop/database/entities/parameters/parameter-config.entity';
import type { ParameterEntity } from '#desktop/database/entities/parameters/parameter.entity';
import { SubsystemEntity } from '#desktop/database/entities/parameters/subsystem.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { IdentifierHardware, type IdentifierPair } from '#desktop/device-facts/identifier.hardware';
import type { TelemetryEntry } from '#desktop/device-facts/telemetry-entry';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import type { ParameterRequest } from '#desktop/hardwareInterop/contract/records';
import { ConvertUtil } from '#desktop/support/convert.util';
import { LogUtil } from '#desktop/support/log.util';
import { ParseHardware } from '../conversion/parse.hardware';

/** Narrows a device type's parameters to those that one device has. */
interface DeviceBuild {
  /**
   * If this is left out, no parameter is dropped because of its board.
   */
  pcbType?: Pick<PcbIdentity, 'major' | 'minor'>;
  firmwareVersion?: Version;
}

/**
 * Each pair is a subsystem and a parameter identifier. The order here is the order of
 * getBeaconFrequencyParameter's answer.
 */
const BEACON_BOUNDS: IdentifierPair[] = [
  [4, 7],
  [4, 8],
];

/**
 * The row is undefined if the device type lacks the parameter. getParameterConfig insists on a
 * row, while hasVisibilityFlagsParameter takes its absence as the answer.
 */
const findConfig = (parameterId: string, deviceTypeId: string) =>
  SelectQuery.oneByKey(ParameterConfigEntity, ['parameterId', parameterId], ['deviceTypeId', deviceTypeId]);

/**
 * The methods call each other through this constant and not through "this". They therefore keep
 * working when spread into another object or handed over as a callback, as getParameter is to map.
 */
export const parameterQueries = {
  async getParameter([subsystem, identifier]: IdentifierPair): Promise<ParameterEntity> {
    const parameter = await SelectQuery.parameter(subsystem, identifier);
    // What is thrown is a plain string with the pair appended, so a catcher can know it by its
    // beginning but not by equality with the enum value.
    if (!parameter) throw `${ErrorEnum.UNKNOWN_PARAMETERTYPE} sId: ${subsystem}, pId: ${identifier}`;
    return parameter;
  },

  getParameterByTelemetry({ subsystem, parameter }: ParameterRequest): Promise<ParameterEntity> {
    return parameterQueries.getParameter([subsystem, parameter]);
  },

  async getBeaconFrequencyParameter(): Promise<ParameterDto[]> {
    return (await Promise.all(BEACON_BOUNDS.map(parameterQueries.getParameter))).map((bound) => bound.toDto());
  },

  async getParameterConfig(parameterId: string, deviceTypeId: string): Promise<ParameterConfigEntity> {
    return Check.found(await findConfig(parameterId, deviceTypeId));
  },

  getParameterConfigsByTelemetry(deviceTypeId: string, telemetry: readonly TelemetryEntry[]) {
    // A parameter that occurs repeatedly is asked for once. The rows therefore do not line up with
    // the telemetry entries and have to be matched by parameter id.
    const parameterIds = [...new Set(telemetry.map(({ parameter }) => parameter.id))];
    return SelectQuery.byKey(ParameterConfigEntity, ['deviceTypeId', deviceTypeId], ['parameterId', parameterIds]);
  },

  /** A type that cannot hide subsystems shows all; a device that could report its flags and does not, none. */
  async getVisibleSubsystems(deviceTypeId: string, visibilityFlags?: string): Promise<SubsystemEntity[]> {
    const subsystems = await SelectQuery.all(SubsystemEntity);
    // Missing and empty flags are treated alike: both leave the decision to whether the type has
    // the flags parameter.
    if (visibilityFlags) {
      return subsystems.filter(({ identifier }) => UtilHardware.isSubsystemVisible(identifier, visibilityFlags));
    }
    return (await parameterQueries.hasVisibilityFlagsParameter(deviceTypeId)) ? [] : subsystems;
  },

  async hasVisibilityFlagsParameter(deviceTypeId: string): Promise<boolean> {
    const parameter = await parameterQueries.getParameter(IdentifierHardware.visibilityFlags());
    const config = await findConfig(parameter.id, deviceTypeId);
    // The two minimums are logged but do not change the answer, which rests on the configuration's
    // existence alone.
    if (config?.minFirmwareVersion) LogUtil.do('visibility flags has min firmware, do check!');
    if (config?.minPcbTypeId) LogUtil.do('visibility flags has min pcb type, do check!');
    return config !== undefined;
  },

  async getParameterConfigs(deviceTypeId: string, { pcbType, firmwareVersion }: DeviceBuild = {}) {
    const configs = await SelectQuery.byKey(ParameterConfigEntity, ['deviceTypeId', deviceTypeId]);
    const boards = await SelectQuery.all(PcbTypeEntity);
    const needsNewerBoard = (minPcbTypeId?: string) => {
      // An unknown board, or a configuration without a minimum, never rules a parameter out.
      if (!pcbType || !minPcbTypeId) return false;
      const minimum = boards.find(({ id }) => id === minPcbTypeId);
      // A minimum that names a board missing from the table fails the whole query instead of
      // silently keeping or dropping the parameter.
      if (!minimum) throw `Min pcbType not found in local Database. Id: ${minPcbTypeId}.`;
      // The minor number counts only when the major numbers are equal, because a difference of 0
      // is falsy. A minimum of 2.1 against board 1.9 gives 1, so a newer board is needed; against
      // board 2.3 it gives 0 and then -2, so the board will do.
      return (minimum.major - pcbType.major || minimum.minor - pcbType.minor) > 0;
    };
    return configs.filter(
      ({ minPcbTypeId, minFirmwareVersion }) =>
        !needsNewerBoard(minPcbTypeId) &&
        !UtilHardware.isNewerVersion(ConvertUtil.toVersion(minFirmwareVersion), firmwareVersion),
    );
  },

  async getParameters(deviceTypeId: string, build?: DeviceBuild, onlyAccessible = false): Promise<ParameterEntity[]> {
    // When only accessible parameters are wanted, a configuration without any userAccess is
    // treated like NONE.
    return (await parameterQueries.getParameterConfigs(deviceTypeId, build))
      .filter(({ userAccess }) => !onlyAccessible || (userAccess && userAccess !== 'NONE'))
      .map(({ parameter }) => parameter);
  },

  getVisibleParameters(deviceTypeId: string, build?: DeviceBuild): Promise<ParameterEntity[]> {
    return parameterQueries.getParameters(deviceTypeId, build, true);
  },

  async getUserParameters(deviceTypeId: string, build?: DeviceBuild): Promise<ParameterEntity[]> {
    const parameters = await parameterQueries.getParameters(deviceTypeId, build);
    return parameters.filter(({ isAvailableAsUserParameter }) => isAvailableAsUserParameter);
  },

  /** The kinds of data that a device type can hold, each with the amount 0. */
  async getAvailableData(deviceTypeId: string, build?: DeviceBuild): Promise<AvailableDataEntry[]> {
    const parameters = await parameterQueries.getParameters(deviceTypeId, build);
    return ParseHardware.availableData(parameters.map((parameter) => ({ parameter })));
  },
};
