/*
 * Gathers what is known of a single device: the context for checking its values and schedules, its
 * sync setting, its camera and its latest reads. The collar of a context and the user's own camera
 * come from the cloud for an administrator and from the local database for everyone else. Two
 * methods also write to the database: isSyncDisabled stores a missing setting, and
 * updateCameraIdInDatabaseCollar changes the collar's row.
 */
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import type { DeviceDto, DeviceItemDto } from '#common/records/items/device';
import { Check } from '#desktop/database/checks/check';
import { DeviceTypeEntity } from '#desktop/database/entities/catalogue/device-type.entity';
import { DesktopDeviceEntity } from '#desktop/database/entities/desktop/desktop-device.entity';
import { ReadDataLocalEntity } from '#desktop/database/entities/desktop/read-data-local.entity';
import { CollarEntity } from '#desktop/database/entities/devices/collar.entity';
import { CameraEntity } from '#desktop/database/entities/devices/plain-device.entity';
import { FirmwareVersionEntity } from '#desktop/database/entities/firmware/firmware-version.entity';
import type { DeviceClass } from '#desktop/database/help/device.help';
import { findSensorId } from '#desktop/database/help/parameter-values';
import { collarQueries } from '#desktop/database/queries/collar-queries';
import { InsertQuery } from '#desktop/database/queries/insert.query';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { WebItemApi } from '#desktop/sync/clients/web-item.api';
import { catalogueQueries } from './catalogue-queries';
import { parameterQueries } from './parameter-queries';

/** What parameter values and schedules are checked against: a connection, or a collar as it is stored. */
export type ConnectionContext = Pick<
  DeviceConnection,
  'deviceId' | 'device' | 'deviceType' | 'firmwareVersion' | 'pcbType' | 'cameraId'
>;

/** The administration tool keeps no items of its own. */
const fromCloud = (target: 'collar' | 'camera', id: number) => WebItemApi.get(target, id).catch(CatchUtil.ignore());

export const deviceQueries = {
  isFernwayCollar: collarQueries.isFernwayCollar,

  // The collar and its device type have to be found, while the firmware version and the board stay
  // undefined if the collar names none. The cameraId that the type allows is not filled in here.
  async getConnectionContext(collarId: number): Promise<ConnectionContext> {
    const cloudCollar = Lib.isAdmin ? Check.found(await fromCloud('collar', collarId)) : undefined;
    // The cloud's collar serves twice, for these ids and as the device itself, so an administrator
    // needs one request. Otherwise the row gives the ids, and the device is loaded separately with
    // its local values.
    const { deviceTypeId, firmwareVersionId, pcbTypeId } =
      cloudCollar ?? Check.found(await collarQueries.collarRow(collarId));
    return {
      deviceId: collarId,
      deviceType: Check.found(await SelectQuery.dto.oneById(DeviceTypeEntity, Check.found(deviceTypeId))),
      device: cloudCollar ?? (await deviceQueries.getConnectedDevice(CollarEntity, collarId)),
      firmwareVersion: firmwareVersionId
        ? await SelectQuery.dto.oneById(FirmwareVersionEntity, firmwareVersionId)
        : undefined,
      pcbType: await catalogueQueries.getMinPcbType(pcbTypeId),
    };
  },

  /** With the values that can only be read at the desk. */
  async getConnectedDevice(target: DeviceClass, id: number): Promise<DeviceItemDto | undefined> {
    return (await SelectQuery.oneById(target, id))?.toDto('local');
  },

  // Asking about a device for the first time creates its row, so this look-up also writes. The
  // default is true for an administrator and false for others. Once stored, the row decides, even
  // if another kind of user asks later.
  async isSyncDisabled(deviceId: number): Promise<boolean> {
    const stored = await SelectQuery.oneById(DesktopDeviceEntity, deviceId);
    if (stored) return stored.disableSync;
    await InsertQuery.do(new DesktopDeviceEntity({ id: deviceId, disableSync: Lib.isAdmin }));
    return Lib.isAdmin;
  },

  async getOwnCamera(cameraId: number): Promise<DeviceDto | undefined> {
    if (Lib.isAdmin) return fromCloud('camera', cameraId);
    // The camera is loaded only after the share look-up has found it to be the user's own.
    return (await SelectQuery.share.own('camera', cameraId)) && SelectQuery.dto.oneById(CameraEntity, cameraId);
  },

  /** A list that does not name the camera leaves it alone. */
  async updateCameraIdInDatabaseCollar(collarId: number, values: readonly ParameterDataEntry[]): Promise<void> {
    const parameter = await parameterQueries.getParameter(IdentifierHardware.cameraId());
    if (!values.some(({ parameterId }) => parameterId === parameter.id)) return;
    // An entry that is present but yields no sensor id writes null and so clears the stored
    // camera. That differs from a missing entry, which has already returned above.
    await UpdateQuery.byId(CollarEntity, { cameraId: findSensorId(values, parameter) ?? null }, collarId);
  },

  /** Completes the entries in place. */
  async addLatestRead(deviceId: number, entries: AvailableDataEntry[]): Promise<AvailableDataEntry[]> {
    // The reads are fetched once for the device and matched by type in memory, so more entries
    // cause no more queries.
    const reads = await SelectQuery.byKey(ReadDataLocalEntity, ['deviceId', deviceId]);
    for (const entry of entries) {
      const read = reads.find(({ type }) => type === entry.type);
      // An entry without a stored read keeps what it had. The same holds for a stored duration of
      // 0, which is not copied.
      if (read?.latestRead) entry.latestRead = read.latestRead;
      if (read?.duration) entry.latestReadDuration = read.duration;
    }
    return entries;
  },
};
