/*
 * Looks up particular parameters in a catalogue by a fixed pair of numbers, so that callers name
 * the parameter they want and need no catalogue id. The keys of the table form the type of the
 * accepted names, which turns a misspelt name into a compile error.
 */
import type { ParameterDto } from '#common/records/catalogue/parameter';

/** The subsystem's identifier, and the parameter's within it. Unlike catalogue ids, these never change. */
const wellKnownParameters = {
  model: [1, 0],
  pcbType: [1, 3],
  timezone: [1, 6],
  firmwareVersion: [1, 8],
  gpsSkipCount: [2, 4],
  uhfStartTime: [3, 6],
  uhfEndTime: [3, 7],
  uhfMode: [3, 8],
  beacon: [4, 1],
  beaconPower: [4, 2],
  beaconMinimum: [4, 7],
  beaconMaximum: [4, 8],
  presetPattern: [4, 28],
  globalstarMode: [5, 6],
  motionDataAdvAcc: [6, 33],
  accSampleRate: [6, 39],
  iridiumMode: [7, 1],
  uhfIdTag: [8, 7],
  proximityMode: [10, 5],
  mitMode: [10, 13],
  vitId: [10, 17],
  vitMode: [10, 18],
  mitId: [10, 22],
  sepMode: [10, 24],
  statusMessageMode: [10, 33],
  virtualFenceMode: [11, 1],
  gsmMode: [12, 4],
  cameraMode: [14, 1],
  camera: [14, 2],
  releaseTimeMode: [16, 3],
  releaseTimeAbsolute: [16, 4],
  releaseTimeRelative: [16, 5],
  radioFiring: [16, 6],
  iotMode: [19, 1],
  motionDataAdvAccAndMag: [20, 1],
} as const;

export type WellKnownParameter = keyof typeof wellKnownParameters;

export function findParameter(
  catalogue: readonly ParameterDto[] | null | undefined,
  name: WellKnownParameter,
): ParameterDto | undefined {
  // For beacon the pair is [4, 1]. Both numbers have to match, since the second one repeats across
  // subsystems: iotMode is [19, 1].
  const [subsystem, parameter] = wellKnownParameters[name];
  return catalogue?.find(
    ({ subsystemIdentifier, identifier }) => subsystemIdentifier === subsystem && identifier === parameter,
  );
}
