/*
 * Translates item kinds between the word that stands in item ids, the row class that queries take
 * and the path segment for the cloud. One table, built once and then shared, answers lookups by
 * word or by class; the way back to the word is left to `targetOf`. The tests of a kind find its
 * entry first and then judge the word, mostly through `ItemHelpGeneric`, so a kind outside the
 * table fails them instead of raising an error.
 */
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { ShareDto } from '#common/records/items/share';
import { ConvertUtil } from '#desktop/support/convert.util';
import { ActionEnum } from '#desktop/support/enums/action.enum';
import { CollarEntity } from '../entities/devices/collar.entity';
import { DropOffEntity } from '../entities/devices/drop-off.entity';
import {
  CameraEntity,
  ConfigurationDeviceEntity,
  DataLoggerEntity,
  ExternalSensorEntity,
  KX9SensorEntity,
} from '../entities/devices/plain-device.entity';
import { TrapEntity } from '../entities/devices/trap.entity';
import { AnimalEntity } from '../entities/items/animal.entity';
import { AnimalGroupEntity, CollarGroupEntity, TrapGroupEntity } from '../entities/items/group.entity';
import { type ItemKind, targetOf } from '../entities/items/item-kind';
import { AnimalLastDataEntity, CollarLastDataEntity, TrapLastDataEntity } from '../entities/items/last-data.entity';
import { SelectShareQuery } from '../queries/select/select-share.query';
import type { RowClass } from '../schema/row-class';
import { itemIdOf, splitItemId } from './item-id';

/**
 * Gives `fromString` its exact result type: a literal `'trap'` yields `typeof TrapEntity` and not
 * the whole union. A target without a line here fails to compile in `ItemClass`, but one missing
 * from `kinds` does not.
 */
export interface ItemClassByTarget {
  collar: typeof CollarEntity;
  trap: typeof TrapEntity;
  camera: typeof CameraEntity;
  configurationDevice: typeof ConfigurationDeviceEntity;
  dataLogger: typeof DataLoggerEntity;
  dropOff: typeof DropOffEntity;
  externalSensor: typeof ExternalSensorEntity;
  kx9Sensor: typeof KX9SensorEntity;
  animal: typeof AnimalEntity;
  animalGroup: typeof AnimalGroupEntity;
  collarGroup: typeof CollarGroupEntity;
  trapGroup: typeof TrapGroupEntity;
}

export type ItemClass = ItemClassByTarget[ItemTarget];

export type { ItemKind };

interface KindEntry {
  word: ItemTarget;
  rowClass: ItemClass;
  path: string;
}

let entries: KindEntry[] | undefined;

/** Built on first use, because the row classes import this module. The order is that of synchronisation. */
function kinds(): KindEntry[] {
  return (entries ??= [
    { word: 'collar', rowClass: CollarEntity, path: 'collars' },
    { word: 'trap', rowClass: TrapEntity, path: 'traps' },
    { word: 'camera', rowClass: CameraEntity, path: 'cameras' },
    { word: 'configurationDevice', rowClass: ConfigurationDeviceEntity, path: 'configuration-devices' },
    { word: 'dataLogger', rowClass: DataLoggerEntity, path: 'data-loggers' },
    { word: 'dropOff', rowClass: DropOffEntity, path: 'drop-offs' },
    { word: 'externalSensor', rowClass: ExternalSensorEntity, path: 'external-sensors' },
    { word: 'kx9Sensor', rowClass: KX9SensorEntity, path: 'kx9-sensors' },
    { word: 'animal', rowClass: AnimalEntity, path: 'animals' },
    { word: 'animalGroup', rowClass: AnimalGroupEntity, path: 'animals/groups' },
    { word: 'collarGroup', rowClass: CollarGroupEntity, path: 'collars/groups' },
    { word: 'trapGroup', rowClass: TrapGroupEntity, path: 'traps/groups' },
  ]);
}

/**
 * A word matches by exact text and a class by identity, so a subclass of a listed class finds
 * nothing.
 */
function entryOf(kind: RowClass | string): KindEntry | undefined {
  return kinds().find(({ word, rowClass }) => kind === word || kind === rowClass);
}

function isIn(kind: ItemKind, family: (word: ItemTarget) => boolean): boolean {
  const entry = entryOf(kind);
  return entry !== undefined && family(entry.word);
}

/** The item kinds, their words and the item id. */
export class ItemHelp {
  static all(): ItemClass[] {
    return kinds().map(({ rowClass }) => rowClass);
  }

  /** The kinds that the cloud's web API lists. */
  static web(): ItemClass[] {
    // `filter` calls `isWeb` detached from its class, so that method must not use `this`.
    return ItemHelp.all().filter(ItemHelp.isWeb);
  }

  /** The kinds that only the cloud's user API knows. */
  static user() {
    return ItemHelp.group();
  }

  /**
   * `isGroup` does not read this list, so a new group kind has to be added here as well.
   */
  static group() {
    return [AnimalGroupEntity, CollarGroupEntity, TrapGroupEntity];
  }

  static key() {
    return [CollarEntity, TrapEntity];
  }

  /**
   * Names the same kinds as `isDeploy`, which tests the words on its own; a change to one belongs
   * in both.
   */
  static deploy() {
    return [CollarEntity, AnimalEntity];
  }

  static lastData() {
    return [CollarEntity, TrapEntity, AnimalEntity];
  }

  static toItemId(kind: ItemKind, id: number): string {
    return itemIdOf(ItemHelp.toString(kind), id);
  }

  /**
   * Looks the word up once for the whole list. The ids keep their order and their duplicates.
   */
  static toItemIds(kind: ItemKind, ids: readonly number[]): string[] {
    const word = ItemHelp.toString(kind);
    return ids.map((id) => itemIdOf(word, id));
  }

  /**
   * The two parts fail separately: `collar_` gives the collar class with NaN, and `boat_5` gives
   * undefined with 5. Callers have to check both.
   */
  static fromItemId(itemId: string): [kind: ItemClass | undefined, id: number] {
    const [word, id] = splitItemId(itemId);
    return [ItemHelp.fromString(word), id];
  }

  static toString(kind: ItemKind): ItemTarget {
    return targetOf(kind);
  }

  /**
   * Only the overload for a plain string admits undefined; a word typed as `ItemTarget` is
   * promised a class. A class that is passed in comes back as it is, without a look at the table.
   */
  static fromString<Target extends ItemTarget>(word: Target): ItemClassByTarget[Target];
  static fromString(kind: ItemClass | ItemTarget): ItemClass;
  static fromString(kind: ItemClass | string): ItemClass | undefined;
  static fromString(kind: ItemClass | string): ItemClass | undefined {
    return typeof kind === 'string' ? entryOf(kind)?.rowClass : kind;
  }

  /** The kind's segment in the cloud's item paths. */
  static toPathString(kind: ItemKind): string {
    // A kind outside the table falls back to the animals' path instead of failing.
    return entryOf(kind)?.path ?? 'animals';
  }

  static toCapString(kind: ItemKind): string {
    const word = ItemHelp.toString(kind);
    // A capital first letter alone would give `Kx9Sensor`.
    return word === 'kx9Sensor' ? 'KX9Sensor' : ConvertUtil.capitalize(word);
  }

  /**
   * Every kind but collar and trap ends at the animal class, even a camera, so the answer is
   * meaningful only for the kinds in `lastData`.
   */
  static toLastData(kind: ItemKind) {
    const word = ItemHelp.toString(kind);
    return word === 'collar' ? CollarLastDataEntity : word === 'trap' ? TrapLastDataEntity : AnimalLastDataEntity;
  }

  static isGroup(kind: ItemKind): boolean {
    return isIn(kind, ItemHelpGeneric.isGroup);
  }

  static isMember(kind: ItemKind): boolean {
    return isIn(kind, ItemHelpGeneric.isMember);
  }

  static isDevice(kind: ItemKind): boolean {
    return isIn(kind, ItemHelpGeneric.isDevice);
  }

  /** The kinds that users add by their number. */
  static isKeyItem(kind: ItemKind): boolean {
    return isIn(kind, ItemHelpGeneric.isRegister);
  }

  static isDeploy(kind: ItemKind): boolean {
    return isIn(kind, (word) => word === 'collar' || word === 'animal');
  }

  static hasLastData(kind: ItemKind): boolean {
    return ItemHelp.isMember(kind);
  }

  static isWeb(kind: ItemKind): boolean {
    return isIn(kind, (word) => !ItemHelpGeneric.isGroup(word));
  }

  /** Whether the web API serves the action; the user API serves all others. */
  static isWebApi(kind: ItemKind, action: ActionEnum): boolean {
    // Listing goes by `isWeb`, so animals are listed there and a `trapGroup` is not. Any other
    // action needs a device and must not be a deletion: a collar's update is served, but its
    // deletion and an animal's update are not.
    return action === ActionEnum.GET_ALL
      ? ItemHelp.isWeb(kind)
      : action !== ActionEnum.DELETE && ItemHelp.isDevice(kind);
  }

  static isShareDto(dto: object): dto is ShareDto {
    // The key alone decides, so an `email` that is present but undefined still counts.
    return 'email' in dto;
  }

  /** Whether exactly one user, whoever it is, holds a share of the item. */
  static async isSoloGroup(kind: ItemKind, id: number): Promise<boolean> {
    return (await SelectShareQuery.countById(kind, id)) === 1;
  }
}
