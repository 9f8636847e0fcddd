/*
 * Turns the upload of a collar's events on or off by storing a flag for its device. Both public
 * methods lead to one function, which checks the number and the role before it writes, and has the
 * device provider reload at the end.
 */
import type { SuccessResult } from '#common/records/result';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { Check } from '../checks/check';
import { DesktopDeviceEntity } from '../entities/desktop/desktop-device.entity';
import { InsertQuery } from '../queries/insert.query';
import { InsertCustomQuery } from '../queries/write/insert-custom.query';

/** The switch that keeps a collar's local events from being uploaded. */
export class SyncDao {
  @CatchUtil.success
  static enableCollarSync(collarId: number): Promise<SuccessResult> {
    return switchSync(collarId, false);
  }

  @CatchUtil.success
  static disableCollarSync(collarId: number): Promise<SuccessResult> {
    return switchSync(collarId, true);
  }
}

/**
 * The flag is stored in the negative: enabling passes false and disabling passes true.
 */
async function switchSync(id: number, disableSync: boolean): Promise<SuccessResult> {
  Check.id(id);
  await Check.role.own('collar', id, 'DATA_MANAGER');
  await InsertQuery.orUpdate(new DesktopDeviceEntity({ id, disableSync }), 'disableSync');
  if (!disableSync) {
    // Events may have piled up meanwhile.
    await InsertCustomQuery.enableUpload(id);
  }
  // Has to follow the write, or the reload would still find the old flag.
  await Lib.provider.devices.reloadDatabaseDevices();
  return { success: true };
}
