import type { DeviceDataType } from '#common/records/enumerations/connection';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { PositionDto, SatelliteChannelField } from '#common/records/events/position';
import { ConvertUtil } from '#desktop/support/convert.util';
import type { AbstractEventEntity } from '../entities/events/abstract-event.entity';
import { eventKey, isLocalEvent } from '../entities/events/event-key';
import { EVENT_CLASSES, EVENT_WORDS, type EventClass } from '../entities/events/event-kinds';
import { PositionEntity } from '../entities/events/position.entity';
import {
  hasSatChannels,
  packSatChannels,
  SAT_CHANNEL_KEYS,
  type SatChannelFields,
  unpackSatChannels,
} from '../entities/events/sat-channels';
import { DeleteRowsQuery } from '../queries/delete-rows.query';
import { SelectBaseQuery } from '../queries/select/select-base.query';
import { InsertCustomQuery } from '../queries/write/insert-custom.query';
import type { OneOrMany, RowClass } from '../schema/row-class';
import { sourceOf } from '../source/sources';

/** Stored events by acquisition time. */
export type SctsGroups = Map<number | undefined, AbstractEventEntity[]>;

type EventIdentity = Pick<AnyEventDto, 'idDevice' | 'idSensor' | 'extendedMessageType'>;

const TYPES = Object.values(EventType);
const SENSOR_TYPES = ['Mortality', 'MortalityImplant', 'Proximity', 'Separation', 'VaginalImplant'] as const;

const classesOf = (...types: EventType[]): EventClass[] => types.map((type) => EVENT_CLASSES[type]);

/** The ten event kinds as a family: their lists, words and keys, and the merges that keep stored events intact. */
export class EventHelp {
  static base(): EventClass[] {
    return classesOf(...SENSOR_TYPES, 'VirtualFence', 'CollarLog');
  }

  /** What is downloaded for a collar besides its positions. */
  static collarDownload(): EventClass[] {
    return [...EventHelp.base(), ...classesOf('Activity')];
  }

  /** The kinds whose local events go to the cloud. */
  static upload(): EventClass[] {
    return classesOf(...SENSOR_TYPES, 'Position', 'CollarLog');
  }

  static all(): EventClass[] {
    return [...EventHelp.base(), ...classesOf('Activity', 'Trap', 'Position')];
  }

  static isUpload(kind: RowClass | undefined): boolean {
    return EventHelp.upload().some((listed) => listed === kind);
  }

  static hasExtendedMessageType(kind: RowClass | undefined): boolean {
    return classesOf('MortalityImplant', 'Separation', 'VaginalImplant').some((listed) => listed === kind);
  }

  static doSctsCheckAndAddExtendedMessageType(kind: RowClass | undefined): boolean {
    return EventHelp.hasExtendedMessageType(kind);
  }

  /** Whether a device read stores events of the kind. */
  static isDataEntity(kind: RowClass | undefined): kind is EventClass {
    return TYPES.some((type) => EVENT_CLASSES[type] === kind && EVENT_WORDS[type].deviceData);
  }

  static isData(dataType: DeviceDataType): boolean {
    return dataType === 'VAGINAL' || EventHelp.fromDeviceData(dataType) !== undefined;
  }

  static isLocal(event: object): boolean {
    return isLocalEvent(event);
  }

  static composite(event: AnyEventDto, primaryScts = false, isCollarLog = false): string {
    return eventKey(event, { primaryScts, isCollarLog });
  }

  /** The key, in the form with `scts`, that a row's present values give. */
  static updateComposite(row: AbstractEventEntity): string {
    return [row.idDevice, row.acquisitionTime, row.idSensor, row.extendedMessageType, row.scts].join('');
  }

  static toType(kind: EventClass): EventType;
  static toType(kind: RowClass): EventType | undefined;
  static toType(kind: RowClass): EventType | undefined {
    return TYPES.find((type) => EVENT_CLASSES[type] === kind);
  }

  static fromType<Type extends EventType>(type: Type): (typeof EVENT_CLASSES)[Type];
  static fromType(type: string): EventClass | undefined;
  static fromType(type: string): EventClass | undefined {
    return classesOf(...TYPES.filter((known) => known === type))[0];
  }

  static toPathString(kind: EventClass): string {
    return EVENT_WORDS[EventHelp.toType(kind)].path;
  }

  static toUploadKey(kind: EventClass): string {
    return EVENT_WORDS[EventHelp.toType(kind)].uploadKey;
  }

  static fromDeviceData(dataType: DeviceDataType): EventClass | undefined {
    return dataType && EventHelp.all().find((kind) => EventHelp.toDeviceData(kind) === dataType);
  }

  static toDeviceData(kind: EventClass): DeviceDataType | undefined {
    return EVENT_WORDS[EventHelp.toType(kind)].deviceData;
  }

  /** What is stored of the devices, for the kinds whose key holds the SCTS. */
  static async sctsGroups(kind: EventClass, deviceIds: OneOrMany<number>): Promise<SctsGroups | undefined> {
    if (!EventHelp.doSctsCheckAndAddExtendedMessageType(kind)) return undefined;
    const stored = await SelectBaseQuery.keyValuesMany(kind, [['idDevice', deviceIds]]);
    return Map.groupBy(stored, ({ acquisitionTime }) => acquisitionTime);
  }

  /**
   * The stored event that an arriving one repeats, whatever its SCTS: every download has its own, and a file leaves out the
   * milliseconds. One that was stored without a message type stands for any.
   */
  static findTwin(event: EventIdentity, stored: readonly AbstractEventEntity[] = []): AbstractEventEntity | undefined {
    const ofSensor = stored.filter(
      ({ idDevice, idSensor }) => idDevice === event.idDevice && idSensor === event.idSensor,
    );
    return (
      ofSensor.find(({ extendedMessageType }) => extendedMessageType === event.extendedMessageType) ??
      ofSensor.find(({ extendedMessageType }) => !extendedMessageType)
    );
  }

  /** Gives the events of a file, in place, the SCTS of the stored ones that they repeat. */
  static updateScts(events: readonly AnyEventDto[], groups: SctsGroups): void {
    for (const event of events) {
      const twin = EventHelp.findTwin(event, groups.get(ConvertUtil.stringToTime(event.acquisitionTime)));
      if (twin) event.scts = ConvertUtil.timeToString(twin.scts);
    }
  }

  /** Moves events that were stored without a message type, and now arrive with one, to their new key. */
  static async updateExtendedMessageType(kind: EventClass, events: readonly AnyEventDto[]): Promise<void> {
    if (!EventHelp.hasExtendedMessageType(kind)) {
      return;
    }
    const typeByOldKey = new Map(
      events
        .filter((event) => event.extendedMessageType)
        .map(({ extendedMessageType, ...event }) => [EventHelp.composite(event, true), extendedMessageType]),
    );
    await sourceOf(kind).transaction(async () => {
      const rows = await SelectBaseQuery.keyValuesMany(kind, [['composite', [...typeByOldKey.keys()]]]);
      const oldKeys = rows.map((row) => row.composite);
      for (const row of rows) {
        row.extendedMessageType = typeByOldKey.get(row.composite);
        row.composite = EventHelp.updateComposite(row);
        row.isUploaded = false;
      }
      await InsertCustomQuery.localEvents(rows);
      await DeleteRowsQuery.byKey(kind, ['composite', oldKeys]);
    });
  }

  /** Completes the positions, in place, with the channel values that their stored rows hold. One without any leaves them. */
  static async updateSatChannels(positions: readonly PositionDto[]): Promise<void> {
    const byKey = Map.groupBy(positions.filter(hasSatChannels), (position) => eventKey(position));
    for (const row of await SelectBaseQuery.keyValuesMany(PositionEntity, [['composite', [...byKey.keys()]]])) {
      const stored = EventHelp.addSatChannels({ satChannels: row.satChannels });
      byKey.get(row.composite)?.forEach((position) => EventHelp.mergeSatChannels(position, stored));
    }
  }

  static mergeSatChannels(position: PositionDto, stored: SatChannelFields): PositionDto {
    for (const key of SAT_CHANNEL_KEYS.flat()) {
      if (!position[key] && stored[key]) {
        position[key] = stored[key];
      }
    }
    return position;
  }

  static fromSatChannel(position: SatChannelFields): string {
    return packSatChannels(position);
  }

  /** Replaces a raw row's `satChannels` by the channel fields, in place. */
  static addSatChannels<Raw extends SatChannelFields & { satChannels?: string }>(raw: Raw): Raw & SatChannelFields {
    unpackSatChannels(raw.satChannels ?? '', raw);
    delete raw.satChannels;
    return raw;
  }

  static satChannelKeys(): readonly (readonly [SatelliteChannelField, SatelliteChannelField])[] {
    return SAT_CHANNEL_KEYS;
  }

  /** Channels count from 1. */
  static satChannelKey(channel: number, part: 'Id' | 'Cnr'): SatelliteChannelField {
    return SAT_CHANNEL_KEYS[channel - 1][part === 'Id' ? 0 : 1];
  }
}
