import { DeviceTypeEntity } from '../../entities/catalogue/device-type.entity';
import { DeploymentDownloadEntity, type DeploymentWindow } from '../../entities/downloads/deployment-download.entity';
import { ParameterDataEntity } from '../../entities/parameters/parameter-data.entity';
import { ParameterEntity } from '../../entities/parameters/parameter.entity';
import { SelectBaseQuery } from './select-base.query';

/** The selects with a rule of their own. */
export class SelectCustomQuery {
  /** The event id up to which the deployment's whole span has been downloaded already. */
  static async gtId(deployment: DeploymentWindow): Promise<number> {
    const markers = await SelectBaseQuery.keyValuesMany(DeploymentDownloadEntity, [['id', [deployment.collarId]]]);
    return Math.max(0, ...markers.filter((marker) => marker.covers(deployment)).map(({ gtId }) => gtId));
  }

  static parameter(subsystemIdentifier: number, identifier: number): Promise<ParameterEntity | undefined> {
    return SelectBaseQuery.keyValuesOne(ParameterEntity, [
      ['identifier', [identifier]],
      ['subsystem.identifier', [subsystemIdentifier]],
    ]);
  }

  static async parameterData(deviceId: string, subsystemIdentifier: number, identifier: number) {
    return (await SelectCustomQuery.parameterDatas([deviceId], subsystemIdentifier, identifier)).get(deviceId);
  }

  /** One parameter's value for each device that has one; the user's value wins over the factory's. */
  static async parameterDatas(
    deviceIds: readonly string[],
    subsystemIdentifier: number,
    identifier: number,
  ): Promise<Map<string, string>> {
    const values = new Map<string, string>();
    const parameter = deviceIds.length ? await SelectCustomQuery.parameter(subsystemIdentifier, identifier) : undefined;
    if (!parameter) {
      return values;
    }
    const rows = await SelectBaseQuery.keyValuesMany(
      ParameterDataEntity,
      [
        ['deviceId', deviceIds],
        ['parameterId', parameter.id],
      ],
      { noJoins: true },
    );
    for (const { deviceId, data, isUserData } of rows) {
      if (data && (isUserData || !values.has(deviceId))) {
        values.set(deviceId, data);
      }
    }
    return values;
  }

  static deviceTypes(deviceClassIdentifier: number, identifier: number): Promise<DeviceTypeEntity[]> {
    return SelectBaseQuery.keyValuesMany(DeviceTypeEntity, [
      ['identifier', [identifier]],
      ['deviceClass.identifier', [deviceClassIdentifier]],
    ]);
  }
}
