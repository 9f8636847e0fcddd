import type { DeviceDataType } from '#common/records/enumerations/connection';
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { PositionDto, SatelliteChannelField } from '#common/records/events/position';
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
import { InsertRowsQuery } from '../queries/insert-rows.query';
import { SelectBaseQuery } from '../queries/select/select-base.query';
import type { RowClass } from '../schema/row-class';

const TYPES = Object.values(EventType);
const SENSOR_TYPES = ['Mortality', 'MortalityImplant', 'Proximity', 'Separation', 'VaginalImplant'] as const;

const classesOf = (...types: EventType[]): EventClass[] => types.map((type) => EVENT_CLASSES[type]);

/** A device does not tell the type of a message. What was only read has "STATUS" in its place. */
const isOnlyRead = ({ extendedMessageType, downloadTs, idData }: AbstractEventEntity) =>
  extendedMessageType === 'STATUS' && downloadTs !== undefined && idData == null;

const momentOf = ({ idDevice, acquisitionTime }: AbstractEventEntity) => `${idDevice} ${acquisitionTime}`;

async function storedByMoment(kind: EventClass, events: readonly AbstractEventEntity[]) {
  const valuesOf = (name: 'idDevice' | 'acquisitionTime') => [...new Set(events.flatMap((event) => event[name] ?? []))];
  const stored = await SelectBaseQuery.keyValuesMany(kind, [
    ['idDevice', valuesOf('idDevice')],
    ['acquisitionTime', valuesOf('acquisitionTime')],
  ]);
  return Map.groupBy<string, AbstractEventEntity>(stored, momentOf);
}

/** The same event of the same sensor. One without a message type stands for any, and so does one that is read. */
function findTwin(event: AbstractEventEntity, stored: readonly AbstractEventEntity[]): AbstractEventEntity | undefined {
  const ofSensor = stored.filter(({ idSensor }) => idSensor === event.idSensor);
  return (
    ofSensor.find(({ extendedMessageType }) => extendedMessageType === event.extendedMessageType) ??
    ofSensor.find(({ extendedMessageType }) => !extendedMessageType || !event.extendedMessageType || isOnlyRead(event))
  );
}

/** What a device read brings has the SCTS of what else is known of that moment, wherever it was read. */
function findReadWith(event: AbstractEventEntity, stored: readonly AbstractEventEntity[]) {
  const isLike = ({ idSensor, extendedMessageType }: AbstractEventEntity) =>
    idSensor === event.idSensor || extendedMessageType === event.extendedMessageType;
  return event.downloadTs === undefined ? undefined : stored.find(isLike);
}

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

  static hasExtendedMessageType(kind: RowClass | undefined): kind is EventClass {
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

  /**
   * Gives arriving events, in place, the keys of the stored ones that they repeat. The SCTS is part of these keys, but
   * every download has its own, and a file leaves out the milliseconds. The caller stores the events in the same
   * transaction. A stored event that had no message type until now moves to the new key, to be uploaded again.
   */
  static async updateExtendedMessageType(kind: RowClass, events: readonly AbstractEventEntity[]): Promise<void> {
    if (!EventHelp.hasExtendedMessageType(kind)) {
      return;
    }
    const moments = await storedByMoment(kind, events);
    const moved = new Map<string, AbstractEventEntity>();
    for (const event of events) {
      const atOnce = moments.get(momentOf(event)) ?? [];
      const twin = findTwin(event, atOnce);
      if (twin && isOnlyRead(event)) event.extendedMessageType = twin.extendedMessageType;
      event.extendedMessageType ||= twin?.extendedMessageType;
      event.scts = (twin ?? findReadWith(event, atOnce) ?? event).scts;
      event.composite = EventHelp.updateComposite(event);
      if (twin && twin.composite !== event.composite) {
        moved.set(twin.composite, twin);
        const { composite, extendedMessageType } = event;
        Object.assign(twin, { composite, extendedMessageType, isUploaded: false });
      }
    }
    await InsertRowsQuery.do([...moved.values()]);
    await DeleteRowsQuery.byKey(kind, ['composite', [...moved.keys()]]);
  }

  /**
   * Has the cloud's events take the place of what was only read of them until now. Answers the keys of the rows that are
   * superfluous once these events are stored.
   */
  static async replaceRead(kind: RowClass, events: readonly AbstractEventEntity[]): Promise<string[]> {
    if (!EventHelp.hasExtendedMessageType(kind)) {
      return [];
    }
    const moments = await storedByMoment(kind, events);
    // What was read and uploaded comes back under its own key.
    const taken = new Set(events.map(({ composite }) => composite));
    return events.flatMap((event) => {
      const ofSensor = moments
        .get(momentOf(event))
        ?.filter(({ idSensor }) => idSensor === (event.idSensor ?? undefined));
      const read = ofSensor?.find((stored) => isOnlyRead(stored) && !taken.has(stored.composite));
      if (!read) return [];
      const { composite, isLocal, isUploaded, downloadTs } = read;
      Object.assign(event, { isLocal, isUploaded, downloadTs });
      taken.add(composite);
      return composite;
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
