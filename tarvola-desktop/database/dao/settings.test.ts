/*
 * Checks the daos for Movebank, the catalogue, the user's selection and collar synchronisation
 * against a real database, through describeOnBoth. The tests write rows through the queries or
 * daos and then read them back, partly through another dao, to show the effect of a change
 * elsewhere. Steps within a test build on each other, so their order matters.
 */
import { beforeEach, expect, test } from 'vitest';
import { UserSelectionEntity } from '../entities/account/user-selection.entity';
import { CameraTypeEntity } from '../entities/catalogue/camera-type.entity';
import { CollarDownloadEntity } from '../entities/downloads/collar-download.entity';
import { FirmwareVersionEntity } from '../entities/firmware/firmware-version.entity';
import { MovebankEntity } from '../entities/forwarding/movebank.entity';
import { sampleCatalogue } from '../entities/testing/sample-catalogue';
import { InsertQuery } from '../queries/insert.query';
import { SelectQuery } from '../queries/select.query';
import { device, startProject } from '../testing/sample-project';
import { describeOnBoth } from '../testing/use-database';
import { ItemDao } from './item.dao';
import { MovebankDao } from './movebank.dao';
import { ParameterDao } from './parameter.dao';
import { SyncDao } from './sync.dao';
import { UserDao } from './user.dao';

describeOnBoth('settings', () => {
  // Sets the sample project up again before each test, so collars 1 to 3 and the catalogue are
  // there whatever an earlier test changed.
  beforeEach(startProject);

  test('the nameless Movebank row of a synchronisation is no account yet', async () => {
    // There is no Movebank row at all yet, and devices cannot be forwarded without one.
    await expect(MovebankDao.addDevices([1])).rejects.toBe('not found');
    // This row has no username, so set still accepts a name and fills it in. The second set finds
    // a name and is refused.
    await InsertQuery.do(MovebankEntity.own());
    expect(await MovebankDao.set('ann')).toEqual({ movebankUsername: 'ann', deviceList: [] });
    await expect(MovebankDao.set('other')).rejects.toBe('unauthorized');
    await MovebankDao.addDevices([1, 2]);
    // Removing keeps a row for collar 2 with forwarding switched off; the returned list holds just
    // the collars still forwarded.
    expect(await MovebankDao.removeDevices([2])).toEqual([1]);

    const statuses = (await ItemDao.getAll('collar')).map((collar) => [collar.id, collar.movebankForwardingStatus]);
    // Collar 2 has a row that is switched off and collar 3 has none, yet both read as OFF.
    expect(Object.fromEntries(statuses)).toEqual({ 1: 'ON', 2: 'OFF', 3: 'OFF' });
    await MovebankDao.delete();
    expect(await MovebankDao.get()).toEqual({ deviceList: [] });
  });

  test('the catalogue lists hold no placeholder, and a camera type once', async () => {
    await InsertQuery.do(CameraTypeEntity.fromDto(sampleCatalogue.cameraType));
    const typeIds = (await ParameterDao.getDeviceTypes()).map(({ id }) => id);
    // The ids are sorted because only the last place is promised, and that one is tested apart.
    expect([typeIds.toSorted(), typeIds.at(-1)]).toEqual([['cameraType', 'collarType', 'dropOffType'], 'cameraType']);
    expect(await ParameterDao.getDeviceClasses()).toMatchObject([{ id: 'class' }]);
  });

  test('the newest firmware is the highest released one; a dropped one is still named by its device', async () => {
    const released = (minor: number) => ({
      ...sampleCatalogue.firmware,
      id: `2.${minor}`,
      version: { major: 2, minor, release: 0 },
      releaseForCustomer: true,
    });
    // With the sample firmware alone, the search falls back to the version that was asked about.
    expect((await ParameterDao.getNewestFirmwareVersion('firmware')).id).toBe('firmware');
    await InsertQuery.itemDto('collar', device(1, 'OWNER', { firmwareVersionId: 'firmware' }));
    // The synchronised list lacks the sample firmware, which is thereby dropped. The minors 9, 10
    // and 2 show that versions compare as numbers: as text, 9 would beat 10.
    await InsertQuery.orSyncWithSoftDelete(FirmwareVersionEntity.fromDtos([9, 10, 2].map(released)));

    expect((await ParameterDao.getNewestFirmwareVersion('2.2')).id).toBe('2.10');
    expect(await ParameterDao.getFirmwareVersionsByIds(['firmware'])).toEqual([]);
    expect((await ItemDao.get('collar', 1)).firmwareVersionId).toBe('firmware');
    // Storing the device again after the drop clears its firmware, whereas the link stored before
    // the drop stayed readable.
    await InsertQuery.itemDto('collar', device(1, 'OWNER', { firmwareVersionId: 'firmware' }));
    expect((await ItemDao.get('collar', 1)).firmwareVersionId).toBeUndefined();
  });

  test('a selection write changes one field', async () => {
    await InsertQuery.do(UserSelectionEntity.fromDto({ selectedTreeviewTab: 'collars' }));
    expect(await UserDao.updateSelectedIds([0, 5])).toEqual([0, 5]);
    expect(await UserDao.updateSelectedGroup('collarGroup', 4)).toBe(4);
    expect(await UserDao.updateSelectedGroup('trapGroup', 9)).toBeUndefined();
    // Zero was accepted above, but a negative id is refused, and the ids stored before remain.
    await expect(UserDao.updateSelectedIds([-1])).rejects.toThrow('whole number');
    // The ids are kept as one text, and the tab set at the start has survived the later writes.
    expect(await SelectQuery.own(UserSelectionEntity)).toMatchObject({ ids: '0,5', tab: 'collars' });
  });

  test("switching a collar's synchronisation back on marks it for upload", async () => {
    // A collar the user has no right to gives a result with an error, not a rejected promise.
    expect(await SyncDao.disableCollarSync(99)).toEqual({ success: false, error: 'unauthorized' });
    await SyncDao.disableCollarSync(1);
    expect((await ItemDao.get('collar', 1)).disableSync).toBe(true);
    // Switching off leaves no download row; the one that switching on creates carries the upload
    // mark.
    expect(await SelectQuery.all(CollarDownloadEntity)).toEqual([]);
    await SyncDao.enableCollarSync(1);
    expect((await ItemDao.get('collar', 1)).disableSync).toBe(false);
    expect(await SelectQuery.all(CollarDownloadEntity)).toMatchObject([{ id: 1, doUpload: true }]);
  });
});
