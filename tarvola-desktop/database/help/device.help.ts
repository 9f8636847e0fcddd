/*
 * Translates between the forms in which a device kind occurs: its word, its row class and its id
 * pool. `ID_POOLS` pairs words with pools and `ItemHelp` knows the classes, so the way from a pool
 * to a class leads through the word. `fromIdPool` and `fromString` answer undefined for what they
 * do not find, while `toType` and the methods built on it fall back to a collar.
 */
import { type DeviceTarget, ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { CameraTypeDto, DeviceClassDto, DeviceTypeDto } from '#common/records/catalogue/device-type';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import { UNKNOWN_ID } from '../entities/catalogue/abstract-base-id.entity';
import { ItemHelp, type ItemClassByTarget, type ItemKind } from './item.help';

export type DeviceClass = ItemClassByTarget[DeviceTarget];

/** In the order of synchronisation. */
const ID_POOLS: readonly [DeviceTarget, DeviceClassWithOwnIdPool][] = [
  ['collar', 'COLLAR'],
  ['trap', 'TRAP_TRANSMITTER'],
  ['camera', 'CAMERA'],
  ['configurationDevice', 'CONFIGURATION_DEVICE'],
  ['dataLogger', 'DATA_LOGGER'],
  ['dropOff', 'DROP_OFF'],
  ['externalSensor', 'EXTERNAL_SENSOR'],
  ['kx9Sensor', 'KX9_SENSOR'],
];

/** The eight device kinds and their id pools. */
export class DeviceHelp {
  /**
   * Keeps the order of `ID_POOLS`, so moving a pair there changes the order here too.
   */
  static all(): DeviceClass[] {
    return ID_POOLS.map(([target]) => ItemHelp.fromString(target));
  }

  /** The kinds whose records carry notification rules. */
  static notification() {
    return ItemHelp.key();
  }

  static hasNotification(kind: ItemKind): boolean {
    return ItemHelp.isKeyItem(kind);
  }

  static toDeviceId(kind: ItemKind, id: number): string {
    return ItemHelp.toItemId(kind, id);
  }

  static toDeviceIds(kind: ItemKind, ids: readonly number[]): string[] {
    return ItemHelp.toItemIds(kind, ids);
  }

  static fromDeviceId(deviceId: string) {
    return ItemHelp.fromItemId(deviceId);
  }

  static fromIdPool(idPool: string | undefined): DeviceClass | undefined {
    // An undefined pool equals none in the list and needs no check of its own.
    const target = ID_POOLS.find(([, pool]) => pool === idPool)?.[0];
    return target && ItemHelp.fromString(target);
  }

  /**
   * A device kind is sure to have a pool, so callers with one need not handle undefined; other
   * item kinds, such as 'animal', get it.
   */
  static toIdPool(kind: DeviceClass | DeviceTarget): DeviceClassWithOwnIdPool;
  static toIdPool(kind: ItemKind): DeviceClassWithOwnIdPool | undefined;
  static toIdPool(kind: ItemKind): DeviceClassWithOwnIdPool | undefined {
    return ID_POOLS.find(([target]) => target === ItemHelp.toString(kind))?.[1];
  }

  /**
   * 'CAMERA' gives 'camera'; 'TRAP' or undefined finds no class and ends as 'collar'.
   */
  static idPoolToDeviceItem(idPool: string | undefined): DeviceTarget {
    return DeviceHelp.toType(DeviceHelp.fromIdPool(idPool));
  }

  /** Whatever is no device kind counts as a collar. */
  static toType(kind: ItemKind | undefined): DeviceTarget {
    const target = kind && ItemHelp.toString(kind);
    return target && ItemHelpGeneric.isDevice(target) ? target : 'collar';
  }

  static toString(kind?: ItemKind): DeviceTarget {
    return DeviceHelp.toType(kind);
  }

  static fromString(kind: DeviceClass | string): DeviceClass | undefined {
    // A word is looked up among the device classes, so 'animal' gives undefined. A class is handed
    // back as it is, without a check that it belongs to a device.
    return typeof kind === 'string' ? DeviceHelp.all().find(({ target }) => target === kind) : kind;
  }

  static isCameraType(deviceType: DeviceTypeDto): deviceType is CameraTypeDto {
    // The presence of the key decides, even if its value is undefined.
    return 'cameraFormats' in deviceType;
  }

  static unknownDeviceClass(): DeviceClassDto {
    return { id: UNKNOWN_ID, name: UNKNOWN_ID, identifier: -1 };
  }

  /** The type of a device that is known by its number alone. */
  static unknownDeviceType(): DeviceTypeDto {
    // The type and its class share `UNKNOWN_ID`, so `deviceClassId` points to the class that
    // `unknownDeviceClass` describes.
    return { ...DeviceHelp.unknownDeviceClass(), deviceClassId: UNKNOWN_ID };
  }
}
