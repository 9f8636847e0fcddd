/*
 * Builds the list of columns for each type of event and gathers the lists in one record keyed by
 * that type. Shared columns come from the standard and sensor definitions; a list adapts one by
 * spreading it and setting keys after the spread, where the later value wins. `withColumnIds` then
 * puts the id on a copy, so a definition can serve several lists under different ids. The lists
 * are field initializers that read one another, so their order in the class matters.
 */
import { inject, Injectable } from '@angular/core';
import type { SummarisedEventType } from '#common/records/events/any-event';
import { Translator } from '#web/shared/format/translator';
import { CsvColumnParsers } from '#web/shared/import/csv-column-parsers';
import { type EventColumn, hidden, imported, importedNumber, redWhen, translated, withColumnIds } from './event-column';
import * as sensor from './sensor-columns';
import { StandardEventColumns } from './standard-event-columns';

const parsers = CsvColumnParsers;

const triggeredText = (triggered: boolean | undefined) => {
  // The loose comparison catches null as well as undefined, so an unknown state stays blank and is
  // not shown as "Not Triggered".
  if (triggered == null) return '';
  return triggered ? 'Triggered' : 'Not Triggered';
};

/** A fence event is an entry or an exit. */
const fenceText = (isEntry: boolean | undefined) => (isEntry ? 'within bounds' : 'out of bounds');

/** The columns of each type of event. One definition serves the table, the export and the import. */
@Injectable({ providedIn: 'root' })
export class EventColumnService {
  /**
   * Must stay the first field: initializers run from top to bottom, and the ones below read it
   * while the service is being created.
   */
  private readonly standard = inject(StandardEventColumns);
  /**
   * These pairs take ids 15 and 55 in each list that spreads them, so no other column there may
   * use either. The trap list has its own column 15 and does not spread them.
   */
  private readonly trailing = [
    [15, this.standard.collarName],
    [55, this.standard.downloadTime],
  ] as const;

  /**
   * The ids here start at 1 and local acquisition time is visible as column 11, so this list
   * cannot begin with the shared `leading` columns, which use 0 to 2 and hide that time.
   */
  readonly activityColumns = withColumnIds([
    [1, { ...this.standard.deviceId, headerName: 'Device ID' }],
    [2, this.standard.acquisitionUtc],
    [3, this.standard.sctsUtc],
    [4, this.standard.origin],
    [5, this.standard.activityAxis('x', 'activity1')],
    [6, this.standard.activityAxis('y', 'activity2')],
    [7, this.standard.activityAxis('z', 'activity3')],
    [
      8,
      {
        fieldName: 'temperature',
        headerName: 'Temp [°C]',
        headerHoverText: 'Temperature of the sensor',
        ...importedNumber(parsers.optionalNumber, 'Temp [°C]'),
      },
    ],
    [9, this.standard.synced],
    [10, this.standard.animal],
    [11, this.standard.acquisitionLmt],
    [12, this.standard.sctsLmt],
    ...this.trailing,
  ]);

  /**
   * Takes ids 0 to 2, so a list that spreads it has to number its own columns from 3 on. It must
   * also stand above those lists, since they read it as they are built.
   */
  private readonly leading = [
    [0, this.standard.deviceId],
    [1, this.standard.acquisitionUtc],
    [2, hidden(this.standard.acquisitionLmt)],
  ] as const;

  /**
   * Ids do not follow the position: column 7 stands before 5 and 6. To move a column, move its
   * whole pair and leave the number alone. Log type and value each have a separate parser for
   * Tessary X, because its cells are read differently from those of our own export.
   */
  readonly collarLogColumns = withColumnIds([
    ...this.leading,
    [3, this.standard.origin],
    [4, this.standard.sctsUtc],
    [7, hidden(this.standard.sctsLmt)],
    [
      5,
      {
        ...translated('logType', Translator.logType),
        ...imported(parsers.logType(), 'Log Type', parsers.tessaryXLogType()),
        hide: true,
      },
    ],
    [
      6,
      {
        ...translated('value', Translator.fourByteHex),
        ...imported(parsers.fourByteHex(), 'Value', parsers.tessaryXLogValue()),
      },
    ],
    [8, this.standard.animal],
    [9, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * "Kind" is the header looked for in a Tessary X file, while "Type" is the column's own header,
   * so the two can be changed independently. Both formats use the same kind of parser here. Id 6
   * is free in this list; the gap is harmless, since ids need to be distinct but not consecutive.
   */
  readonly mortalityColumns = withColumnIds([
    ...this.leading,
    [3, this.standard.origin],
    [4, this.standard.sctsUtc],
    [7, this.standard.sctsLmt],
    [
      5,
      {
        ...translated('status', Translator.mortalityKind),
        ...imported(parsers.mortalityKind(), 'Kind', parsers.mortalityKind()),
        headerName: 'Type',
      },
    ],
    [8, this.standard.animal],
    [9, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * Signal strength is the one sensor column here that an import may lack; `alive` is required. A
   * new column needs an id that is not yet taken, including 15 and 55 from the trailing pairs.
   */
  readonly proximityColumns = withColumnIds([
    ...this.leading,
    [11, sensor.alive],
    [3, this.standard.origin],
    [4, this.standard.sctsUtc],
    [9, this.standard.sctsLmt],
    [7, sensor.rssi],
    [10, this.standard.animal],
    [12, this.standard.transmitterId],
    [13, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * The counterpart of `leading` for events that also name a transmitter. The extra column takes
   * id 1 and moves the acquisition times to 2 and 3, so the two groups cannot be swapped in an
   * existing list without changing its ids.
   */
  private readonly leadingWithTransmitter = [
    [0, this.standard.deviceId],
    [1, this.standard.transmitterId],
    [2, this.standard.acquisitionUtc],
    [3, hidden(this.standard.acquisitionLmt)],
  ] as const;

  /**
   * `messageType()` gets no alarming types here, so no message turns red in this list. The 4 given
   * to `implantTemperature` is its size in compact mode, not a number of decimals or an id.
   */
  readonly mortalityImplantColumns = withColumnIds([
    ...this.leadingWithTransmitter,
    [5, this.standard.origin],
    [6, this.standard.sctsUtc],
    [9, this.standard.sctsLmt],
    [8, sensor.heartRate],
    [7, sensor.implantTemperature(4)],
    [10, sensor.messageType()],
    [11, this.standard.animal],
    [12, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * Three message types turn the event cell red. The hover text is set after the spread, so it
   * applies to this list alone and leaves the other users of `messageType` as they are.
   */
  readonly separationColumns = withColumnIds([
    ...this.leadingWithTransmitter,
    [4, sensor.alive],
    [5, this.standard.origin],
    [6, this.standard.sctsUtc],
    [10, this.standard.sctsLmt],
    [7, sensor.received],
    [8, { ...sensor.messageType('MORTALITY', 'NO_CONTACT', 'EXPELLED'), headerHoverText: 'Event type' }],
    [11, this.standard.animal],
    [12, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * Shows the same first four columns as `leadingWithTransmitter` but numbers them from 1 to 4, so
   * they are written out. Spreading the shared group would shift their ids and detach them from
   * stored table settings. Red is kept for two message types here; a mortality message is not
   * among them.
   */
  readonly vaginalImplantColumns = withColumnIds([
    [1, this.standard.deviceId],
    [2, this.standard.transmitterId],
    [3, this.standard.acquisitionUtc],
    [4, hidden(this.standard.acquisitionLmt)],
    [5, this.standard.origin],
    [6, this.standard.sctsUtc],
    [11, this.standard.sctsLmt],
    [7, sensor.activityLevel],
    [8, sensor.implantTemperature(7)],
    [9, sensor.messageType('EXPELLED', 'NO_CONTACT')],
    [12, sensor.expelled],
    [13, this.standard.animal],
    [14, this.standard.synced],
    ...this.trailing,
  ]);

  /**
   * The status column has a translator but no import settings of its own, so it is shown in words
   * and not read back from a file. Its header replaces whatever the field name would give.
   */
  readonly virtualFenceColumns = withColumnIds([
    [1, this.standard.deviceId],
    [2, this.standard.acquisitionUtc],
    [3, this.standard.origin],
    [4, this.standard.sctsUtc],
    [5, { ...translated('vfEntered', fenceText), headerName: 'Status' }],
    [6, this.standard.latitude],
    [7, this.standard.longitude],
    [8, this.standard.synced],
    [9, this.standard.animal],
    [10, this.standard.acquisitionLmt],
    [11, this.standard.sctsLmt],
    ...this.trailing,
  ]);

  /** A trap has no clock, so its events are timed by the service centre. They are never imported. */
  readonly trapEventColumns = withColumnIds([
    [0, { ...this.standard.deviceId, headerName: 'Trap ID' }],
    [1, { ...this.standard.acquisitionUtc, ...translated('scts', Translator.utcDate) }],
    [2, hidden({ ...this.standard.acquisitionLmt, ...this.standard.localTime('scts') })],
    [3, { ...translated('triggered', triggeredText), ...redWhen((row) => row.triggered) }],
    [4, translated('timeSinceTrigger', Translator.convertSecondsToDays)],
    [5, { fieldName: 'sequenceNumber', compactModeSize: 4 }],
    [6, this.standard.origin],
    [
      7,
      {
        ...translated('remainingLifetime', Translator.convertSecondsToDays),
        headerHoverText: 'Remaining battery lifetime in standby mode',
      },
    ],
    [8, { ...translated('idSensor', Translator.sensorId), headerName: 'Sensor ID', compactModeSize: 7 }],
    [15, this.standard.trapName],
  ]).map((column): EventColumn => ({ ...column, csvImport: undefined }));

  /** Positions have a page, and columns, of their own. */
  readonly eventColumns: Record<SummarisedEventType, EventColumn[]> = {
    Activity: this.activityColumns,
    CollarLog: this.collarLogColumns,
    Mortality: this.mortalityColumns,
    MortalityImplant: this.mortalityImplantColumns,
    Proximity: this.proximityColumns,
    Separation: this.separationColumns,
    Trap: this.trapEventColumns,
    VaginalImplant: this.vaginalImplantColumns,
    VirtualFence: this.virtualFenceColumns,
  };
}
