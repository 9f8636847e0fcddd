import type { FirmwareVersionDto } from '#common/records/catalogue/firmware';
import { Check } from '#desktop/database/checks/check';
import { EntityHelp } from '#desktop/database/help/entity.help';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { TimeUtil } from '#desktop/support/time.util';
import type { Session } from '../blocker';
import { NativeBleConnection } from '../managers/native-ble.connection';
import { referenceTo } from './download';

const restartMs = 2000;

/** Sends the stored image of the version, and gives the device time to start with it. */
export async function flashFirmware({ manager, connection }: Session, { id }: FirmwareVersionDto): Promise<void> {
  const image = Check.found(await SelectQuery.oneById(EntityHelp.firmwareBinary(), id));
  const { result } = await manager.updateFirmware(connection, image, (percent) =>
    Lib.provider.send('connectionCall', 'onProgress', referenceTo(connection), percent),
  );
  await result;
  await TimeUtil.wait(restartMs);
}

export async function installFirmware(session: Session, version: FirmwareVersionDto): Promise<void> {
  const { manager, connection } = session;
  await flashFirmware(session, version);
  // The own adapter often needs longer to find a restarted device, and lists it again by itself.
  const onFailure = manager === NativeBleConnection ? CatchUtil.ignore() : CatchUtil.firmwareReload();
  await manager.reloadDevice(connection, true).catch(onFailure);
}
