/*
 * Picks single values out of a list of parameter values. The entries carry a parameter's database
 * id, so a look-up by subsystem and identifier first resolves the parameter in the database and
 * then searches the list. The results are text, numbers or converted modes, depending on the
 * method.
 */
import { findParameterData } from '#common/parameters/find-parameter-data';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DropOffDto } from '#common/records/items/device';
import { findDropOffParameter, findSensorId } from '#desktop/database/help/parameter-values';
import { IdentifierHardware, type IdentifierPair } from '#desktop/device-facts/identifier.hardware';
import { TimeUtil } from '#desktop/support/time.util';
import { ParseHardware } from '../conversion/parse.hardware';
import { parameterQueries } from './parameter-queries';

type Values = readonly ParameterDataEntry[];

/** Look-ups in a list of parameter values. */
export const valueQueries = {
  findParameterData,
  findSensorId,
  findDropOffParameter,

  // The parameter is resolved before the list is searched, so an unknown pair makes this fail even
  // for an empty list.
  async findParameterDataByIdentifier(values: Values, identifiers: IdentifierPair): Promise<string | undefined> {
    return findParameterData(values, await parameterQueries.getParameter(identifiers));
  },

  async findCameraId(values: Values): Promise<number | undefined> {
    return findSensorId(values, await parameterQueries.getParameter(IdentifierHardware.cameraId()));
  },

  /** Seconds since 2000. */
  async findDeviceTime(values?: Values): Promise<number | undefined> {
    if (!values?.length) return undefined;
    const seconds = await valueQueries.findParameterDataByIdentifier(values, IdentifierHardware.deviceTime());
    // The test is on the text, so "0" still gives the number 0, while a missing or empty value
    // gives undefined.
    return seconds ? Number(seconds) : undefined;
  },

  /** The fields of a connection record that a parameter write can change. */
  async findConnectionParameter(values: Values) {
    // The look-ups are independent and run together. Their order must match the names on the left,
    // and one failure fails them all.
    const [cameraId, seconds, cameraMode, proximityMode, virtualFenceMode] = await Promise.all([
      valueQueries.findCameraId(values),
      valueQueries.findDeviceTime(values),
      valueQueries.findParameterDataByIdentifier(values, IdentifierHardware.cameraMode()),
      valueQueries.findParameterDataByIdentifier(values, IdentifierHardware.proximityMode()),
      valueQueries.findParameterDataByIdentifier(values, IdentifierHardware.virtualFenceMode()),
    ]);
    // Comparing with undefined keeps 0 seconds as a valid time, which a plain truth test would
    // lose.
    return {
      cameraId,
      deviceTime: seconds === undefined ? undefined : TimeUtil.stringFrom2000Seconds(seconds),
      isCameraModeOn: ParseHardware.cameraMode(cameraMode),
      isProximityModeOn: ParseHardware.proximityMode(proximityMode),
      isVirtualFenceModeOn: ParseHardware.virtualFenceMode(virtualFenceMode),
    };
  },

  async dropOffFiringParameterData({ parameterDataList }: DropOffDto): Promise<string | undefined> {
    // A drop-off without values is answered before the parameter is resolved, so it needs no
    // database access.
    if (!parameterDataList?.length) return undefined;
    return valueQueries.findParameterDataByIdentifier(parameterDataList, IdentifierHardware.radioFiring());
  },
};
