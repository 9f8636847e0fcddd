/*
 * Maps an item kind to the strings that pages need, such as paths, titles, icons and id keys, and
 * maps some of those strings back to a kind. It keeps no state: small partial tables hold the
 * irregular cases, and the other spellings are built from the kind's own name. The reverse lookups
 * compare the input with the forward spelling of each candidate kind, so a change to a forward
 * spelling also changes what they accept.
 */
import { type DeviceTarget, ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { DeviceClassWithOwnIdPool } from '#common/records/enumerations/catalogue';
import type { ItemTarget } from '#common/records/enumerations/item';
import { hyphenated } from '#common/text';
import { recordTexts } from '../format/record-texts';

/**
 * Partial, so a lookup for a kind without an entry is typed as possibly undefined and callers have
 * to allow for that.
 */
type ByItem<Value> = Partial<Record<ItemTarget, Value>>;

/** The kinds that have a collection in the item cache. */
export type ActiveItem = ReturnType<typeof ItemTypeHelper.allActive>[number];

const deviceClasses: ByItem<DeviceClassWithOwnIdPool> = {
  collar: 'COLLAR',
  trap: 'TRAP_TRANSMITTER',
  dropOff: 'DROP_OFF',
  externalSensor: 'EXTERNAL_SENSOR',
  camera: 'CAMERA',
  configurationDevice: 'CONFIGURATION_DEVICE',
  dataLogger: 'DATA_LOGGER',
  kx9Sensor: 'KX9_SENSOR',
};
const deployKeys: ByItem<'animalId' | 'collarId'> = { animal: 'animalId', collar: 'collarId' };
const deployPartners: ByItem<'animal' | 'collar'> = { animal: 'collar', collar: 'animal' };
const memberIcons: ByItem<string> = { animal: 'pets', collar: 'circle', trap: 'view_week' };

const listed = () => [...ItemHelpGeneric.member(), ...ItemHelpGeneric.group()];

/** How each kind of item is spelled in routes, titles and dialogs. */
export class ItemTypeHelper extends ItemHelpGeneric {
  static allActive() {
    return [...listed(), 'dropOff' as const, 'camera' as const];
  }

  static activeSingle() {
    return [...ItemHelpGeneric.member(), 'dropOff' as const];
  }

  static adminPage(): DeviceTarget[] {
    return ['collar', 'externalSensor', 'camera', 'dropOff'];
  }

  /**
   * Searches the table that itemToDeviceClassWithOwnIdPool reads forwards, so one entry serves
   * both directions. A class name that is not in the table gives undefined.
   */
  static deviceClassWithOwnIdPoolToItem(deviceClass: string | null | undefined): DeviceTarget | undefined {
    return ItemHelpGeneric.device().find((item) => deviceClasses[item] === deviceClass);
  }

  static itemToDeviceClassWithOwnIdPool(item: ItemTarget): DeviceClassWithOwnIdPool | undefined {
    return deviceClasses[item];
  }

  static toDeviceString(item: ItemTarget): string {
    return recordTexts.camelCase(item);
  }

  /**
   * A group lives below its member's path, so 'collarGroup' becomes 'collars/groups'. A kind
   * without a member just gains an "s".
   */
  static toPathString(item: ItemTarget): string {
    const member = ItemHelpGeneric.toMember(item);
    return member ? `${member}s/groups` : `${item}s`;
  }

  /** Knows only the paths of groups. */
  static fromPathString(path: string) {
    const group = ItemHelpGeneric.group().find((item) => ItemTypeHelper.toPathString(item) === path);
    if (!group) throw new Error(`Incorrect path: ${path}`);
    return group;
  }

  /**
   * Here the group suffix stays part of the word, unlike in a path: 'trapGroups' gives
   * 'trapGroup'.
   */
  static fromCellAction(action: string) {
    const kind = listed().find((item) => `${item}s` === action);
    if (!kind) throw new Error(`Incorrect cell action: ${action}`);
    return kind;
  }

  static toDevicePath(item: ItemTarget): string | undefined {
    return ItemHelpGeneric.isDevice(item) ? `${hyphenated(item)}s` : undefined;
  }

  static confirmDeleteString(group: ItemTarget): string | undefined {
    const member = ItemHelpGeneric.toMember(group);
    return member && `${member} from group`;
  }

  static toDeployKey(item: ItemTarget) {
    return deployKeys[item];
  }

  static toDeployPartner(item: ItemTarget) {
    return deployPartners[item];
  }

  /**
   * Compares with null instead of testing for a falsy value, so an id of 0 still gets its own
   * segment. Null and undefined give the route without an id.
   */
  static toRoute(item: ItemTarget, id?: number | string | null): string {
    return `/${ItemTypeHelper.toPathString(item)}${id == null ? '' : `/${id}`}`;
  }

  static toSelectionPathString(group: ItemTarget): string | undefined {
    return ItemHelpGeneric.isGroup(group) ? hyphenated(group) : undefined;
  }

  static toDialogString(item: ItemTarget): string {
    const member = ItemHelpGeneric.toMember(item);
    return member ? `${member} group` : item;
  }

  static toLabel(item: ItemTarget): string | undefined {
    return listed().some((kind) => kind === item) ? `${recordTexts.camelCase(item)}s` : undefined;
  }

  static toTitle(item: ItemTarget): string {
    return item === 'dropOff' ? 'Drop Offs' : (ItemTypeHelper.toLabel(item) ?? '');
  }

  /**
   * The plural "s" keeps a group apart from its member: 'Show Collar Groups' contains 'Collar
   * Groups' but not 'Collars'. The kinds searched come from listed(), so each has a label; an
   * empty title would match any text.
   */
  static fromActionName(text: string) {
    return listed().find((item) => text.includes(ItemTypeHelper.toTitle(item)));
  }

  static toMatIcon(item: ItemTarget): string | undefined {
    return ItemHelpGeneric.isGroup(item) ? 'groups' : memberIcons[item];
  }
}
