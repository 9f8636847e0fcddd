import { Check } from '../checks/check';
import { MovebankDeviceEntity } from '../entities/forwarding/movebank-device.entity';
import { MovebankEntity } from '../entities/forwarding/movebank.entity';
import { DeleteQuery } from '../queries/delete.query';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { UpdateQuery } from '../queries/update.query';

/** The local copy of the user's Movebank account and of the collars that are forwarded to it. */
export class MovebankDao {
  static async get(): ReturnType<MovebankEntity['toDto']> {
    return (await SelectQuery.dto.own(MovebankEntity)) ?? { deviceList: [] };
  }

  /** A synchronisation leaves a row without a name for a user without an account; only a name makes it one. */
  static async set(movebankUsername: string) {
    Check.string(movebankUsername);
    Check.authorized(!(await SelectQuery.own(MovebankEntity))?.username);
    await InsertQuery.orUpdate(MovebankEntity.fromDto({ movebankUsername }), 'username');
    return MovebankDao.get();
  }

  static async update(movebankUsername: string) {
    Check.string(movebankUsername);
    await UpdateQuery.ownFromDto(MovebankEntity, { movebankUsername });
    return MovebankDao.get();
  }

  static async delete(): Promise<void> {
    await DeleteQuery.own(MovebankDeviceEntity);
    await DeleteQuery.own(MovebankEntity);
  }

  static addDevices(collarIds: readonly number[]): Promise<number[]> {
    return forward(collarIds, true);
  }

  static removeDevices(collarIds: readonly number[]): Promise<number[]> {
    return forward(collarIds, false);
  }

  /** Sending the data is the cloud's work alone; nothing changes here. */
  static async syncDevices(): Promise<void> {}
}

/** Yields the managed collars that are forwarded afterwards. */
async function forward(collarIds: readonly number[], forwardData: boolean): Promise<number[]> {
  Check.ids(collarIds);
  Check.found(await SelectQuery.own(MovebankEntity));
  await Check.role.owns('collar', collarIds, 'DATA_MANAGER');
  await InsertQuery.orSync(MovebankDeviceEntity.fromIds(collarIds, forwardData));
  return (await MovebankDao.get()).deviceList.map(({ idDevice }) => idDevice);
}
