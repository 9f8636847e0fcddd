import type { CollarDto } from '#common/records/items/device';
import { IdentifierHardware, type IdentifierPair } from '#desktop/device-facts/identifier.hardware';
import { SelectCustomQuery } from '../queries/select/select-custom.query';
import { findSensorId } from './parameter-values';

type ParameterSensor = 'vit' | 'mit' | 'camera';
type ExtraSensor = 'externalDropOff' | 'internalDropOff' | 'vhfBeaconTransmitter';
export type SensorKind = ParameterSensor | ExtraSensor;

/** The devices that a collar carries or listens to. */
export class SensorHelp {
  /** Those whose number is one of the collar's parameters. */
  static parameter(): ParameterSensor[] {
    return ['vit', 'mit', 'camera'];
  }

  static extra(): ExtraSensor[] {
    return ['externalDropOff', 'internalDropOff', 'vhfBeaconTransmitter'];
  }

  static all(): SensorKind[] {
    return [...SensorHelp.parameter(), ...SensorHelp.extra()];
  }

  /** The collar fields that hold their numbers. */
  static keys(): `${SensorKind}Id`[] {
    return SensorHelp.all().map((kind) => `${kind}Id` as const);
  }

  static identifiers(kind: SensorKind): IdentifierPair | undefined {
    const parameterKind = SensorHelp.parameter().find((candidate) => candidate === kind);
    return parameterKind && IdentifierHardware[`${parameterKind}Id`]();
  }

  /** Takes the implant numbers from the records' parameter values, in place. The camera's is the device layer's job. */
  static async addIds(collars: readonly CollarDto[]): Promise<void> {
    for (const field of ['vitId', 'mitId'] as const) {
      const parameter = await SelectCustomQuery.parameter(...IdentifierHardware[field]());
      for (const collar of collars) {
        if (parameter && collar.parameterDataList) {
          collar[field] = findSensorId(collar.parameterDataList, parameter);
        }
      }
    }
  }
}
