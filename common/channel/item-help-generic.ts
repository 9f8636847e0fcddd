/*
 * Holds the families of item kinds as two constant lists and answers questions about them: which
 * kinds belong together, which group goes with which member, and what a kind is called in REST.
 * The types come from the same lists, so a kind added there reaches both the types and the methods
 * built on them. The type guards let callers narrow an ItemTarget without a cast.
 */
import type { DeviceConnection } from '../records/devices/connection';
import { ItemTarget } from '../records/enumerations/item';
import { capitalizeFirstLetter } from '../text';

/**
 * The order shows outside: all() gives these first, then the animal, then the groups.
 */
const DEVICES = [
  'collar',
  'trap',
  'dropOff',
  'externalSensor',
  'camera',
  'configurationDevice',
  'dataLogger',
  'kx9Sensor',
] as const;
/**
 * Group names are made from these, so member() and group() match index by index.
 */
const MEMBERS = ['animal', 'collar', 'trap'] as const;

export type DeviceTarget = (typeof DEVICES)[number];
export type MemberTarget = (typeof MEMBERS)[number];
export type GroupTarget = `${MemberTarget}Group`;

/** Sorts the item kinds into their families. Every list is a new one. */
export class ItemHelpGeneric {
  static device(): DeviceTarget[] {
    return [...DEVICES];
  }

  static single(): (DeviceTarget | 'animal')[] {
    return [...DEVICES, ItemTarget.ANIMAL];
  }

  static group(): GroupTarget[] {
    return MEMBERS.map((member) => `${member}Group` as const);
  }

  static member(): MemberTarget[] {
    return [...MEMBERS];
  }

  /** The kinds that users add to their account themselves. */
  static register(): ('collar' | 'trap')[] {
    return [ItemTarget.COLLAR, ItemTarget.TRAP];
  }

  static deploy(): ('collar' | 'animal')[] {
    return [ItemTarget.COLLAR, ItemTarget.ANIMAL];
  }

  static treeview(): MemberTarget[] {
    return ItemHelpGeneric.member();
  }

  static all(): ItemTarget[] {
    return [...ItemHelpGeneric.single(), ...ItemHelpGeneric.group()];
  }

  /**
   * A missing or null connection gives false.
   */
  static isCollarConnection(connection?: Pick<DeviceConnection, 'deviceItem'> | null): boolean {
    return connection?.deviceItem === ItemTarget.COLLAR;
  }

  /** The kind's name in the cloud's REST interface. */
  static toOpenApiTag(target: ItemTarget): string {
    // The general rule turns 'dropOff' into 'DropOffs', but would make 'Kx9Sensors' of the
    // exception.
    return target === ItemTarget.KX9_SENSOR ? 'KX9Sensors' : `${capitalizeFirstLetter(target)}s`;
  }

  static toGroup(target: ItemTarget): GroupTarget | undefined {
    // 'animal' gives 'animalGroup'; a device without groups, such as 'camera', and a group itself
    // give undefined.
    return ItemHelpGeneric.isMember(target) ? `${target}Group` : undefined;
  }

  static toMember(target: ItemTarget): MemberTarget | undefined {
    // Builds each member's group name and compares, rather than cutting off the ending, so the
    // result is already typed as a member. 'trapGroup' gives 'trap', and 'trap' gives undefined.
    return MEMBERS.find((member) => `${member}Group` === target);
  }

  static isMember(target: ItemTarget): target is MemberTarget {
    return MEMBERS.some((member) => member === target);
  }

  static isGroup(target: ItemTarget): target is GroupTarget {
    return ItemHelpGeneric.toMember(target) !== undefined;
  }

  static isDevice(target: ItemTarget): target is DeviceTarget {
    return DEVICES.some((device) => device === target);
  }

  static hasColor(target: ItemTarget): target is 'animal' | 'collar' {
    return target === ItemTarget.ANIMAL || target === ItemTarget.COLLAR;
  }

  /**
   * Names the same two kinds as register() without asking it, so the two have to change together.
   */
  static isRegister(target: ItemTarget): target is 'collar' | 'trap' {
    return target === ItemTarget.COLLAR || target === ItemTarget.TRAP;
  }

  static isCollar(target: ItemTarget): target is 'collar' {
    return target === ItemTarget.COLLAR;
  }

  static isAnimal(target: ItemTarget): target is 'animal' {
    return target === ItemTarget.ANIMAL;
  }

  static isTrap(target: ItemTarget): target is 'trap' {
    return target === ItemTarget.TRAP;
  }
}
