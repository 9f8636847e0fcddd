/*
 * Resolves the identifiers that a device reports to the device type, board and camera type in the
 * local database, and works out which schedule types can be written to it. A device type is
 * narrowed by its identifiers first; the board or the device number is consulted only when several
 * candidates are left.
 */
import { ErrorEnum } from '#common/error.enum';
import type { DeviceTypeDto, PcbIdentity, PcbTypeDto } from '#common/records/catalogue/device-type';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import { CameraTypeEntity } from '#desktop/database/entities/catalogue/camera-type.entity';
import type { DeviceTypeEntity } from '#desktop/database/entities/catalogue/device-type.entity';
import { PcbTypeEntity } from '#desktop/database/entities/catalogue/pcb-type.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { UtilHardware } from '#desktop/device-facts/util.hardware';

const PCB_KEYS = ['deviceClassIdentifier', 'deviceTypeIdentifier', 'major', 'minor'] as const;

export const catalogueQueries = {
  /** Where several types report the same identifiers, the board or the camera's number tells them apart. */
  async getDeviceType(
    typeIdentifier: number,
    classIdentifier: number,
    deviceId: number,
    pcbMajor: number,
  ): Promise<DeviceTypeEntity> {
    // A single candidate is taken without a look at its board. With several, the board's major
    // number is tried first, and the camera types are loaded only when that finds nothing.
    const candidates = await SelectQuery.deviceTypes(classIdentifier, typeIdentifier);
    const deviceType =
      candidates.length <= 1
        ? candidates.at(0)
        : (UtilHardware.findLarchOrBirch(candidates, pcbMajor) ??
          (await catalogueQueries.getCameraType(candidates, deviceId)));
    if (!deviceType) throw ErrorEnum.UNKNOWN_DEVICETYPE;
    return deviceType;
  },

  async getCameraType(candidates: DeviceTypeEntity[], deviceId: number): Promise<DeviceTypeEntity | undefined> {
    const ids = candidates.map(({ id }) => id);
    // Camera types share their ids with the device types, so the ids of the candidates serve for
    // both tables.
    const typeId = UtilHardware.findCameraTypeId(await SelectQuery.lazyById(CameraTypeEntity, ids), deviceId);
    return candidates.find(({ id }) => id === typeId);
  },

  // A row counts only if all four keys are equal. An unknown board is no failure: the reported
  // identity comes back as it is, without the catalogue's further fields.
  async getPcbType(reported: PcbIdentity): Promise<PcbIdentity & Partial<PcbTypeDto>> {
    const rows = await SelectQuery.all(PcbTypeEntity);
    return rows.find((row) => PCB_KEYS.every((key) => row[key] === reported[key]))?.toDto() ?? reported;
  },

  async getMinPcbType(pcbTypeId?: string): Promise<PcbTypeDto | undefined> {
    return pcbTypeId ? SelectQuery.dto.oneById(PcbTypeEntity, pcbTypeId) : undefined;
  },

  // The GPS kind is added last and for every type. An Orbeth Alder without a camera but with a
  // visible external sensor subsystem gets VHF, COMMUNICATION, VIRTUAL_FENCE,
  // EXTERNAL_SENSOR_RECEIVER, PROXIMITY and then its GPS kind; a type that is no Orbeth Alder gets
  // VHF and its GPS kind.
  getWritableSchedules(
    deviceType: Pick<DeviceTypeDto, 'name'>,
    visibleSubsystems: readonly { identifier: number }[],
    hasCamera: boolean,
  ): ScheduleType[] {
    const isVisible = (subsystem: number) => visibleSubsystems.some(({ identifier }) => identifier === subsystem);
    const types: ScheduleType[] = ['VHF'];
    if (UtilHardware.isOrbethAlder(deviceType)) {
      types.push('COMMUNICATION', 'VIRTUAL_FENCE', 'EXTERNAL_SENSOR_RECEIVER');
      if (isVisible(IdentifierHardware.externalSensorSubsystem())) types.push('PROXIMITY');
      if (hasCamera && isVisible(IdentifierHardware.cameraSubsystem())) types.push('CAMERA');
    }
    return [...types, UtilHardware.isDuvrin(deviceType) ? 'DUVRIN_GPS' : 'GPS'];
  },
};
