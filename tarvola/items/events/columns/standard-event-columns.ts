/*
 * Defines the columns that event tables have in common, each with a header, the way a cell gets
 * its text and, for some, how CSV import parses it. The fixed columns are built once with the
 * service, while localTime and activityAxis make a column on each call. Translators that need
 * items or preferences read them when a cell is translated, not when the column is built, so a
 * column object can outlive a change in either.
 */
import { inject, Injectable } from '@angular/core';
import { Translator } from '#web/shared/format/translator';
import { CsvColumnParsers } from '#web/shared/import/csv-column-parsers';
import { ItemService } from '../../item/item.service';
import { UserService } from '../../user/user.service';
import { type EventColumn, imported, importedNumber, translated } from './event-column';

type TimeField = 'acquisitionTime' | 'scts';

/**
 * One name makes both import headers: 'SCTS' gives SCTS_Date and SCTS_Time, and the parser is
 * given the pair because date and time sit in separate CSV columns.
 */
function utcColumn(field: TimeField, headerName: string, tessaryXName: string): EventColumn {
  const [tessaryXHeader, tessaryXTimeHeader] = [`${tessaryXName}_Date`, `${tessaryXName}_Time`];
  return {
    ...translated(field, Translator.utcDate),
    headerName,
    csvImport: 'required',
    parser: CsvColumnParsers.date(headerName),
    tessaryXHeader,
    tessaryXTimeHeader,
    tessaryXDateParser: CsvColumnParsers.tessaryXDate(tessaryXHeader, tessaryXTimeHeader),
  };
}

/** The columns that several types of event have. Their cells follow the item cache and the user's time zone. */
@Injectable({ providedIn: 'root' })
export class StandardEventColumns {
  private readonly itemService = inject(ItemService);
  private readonly userPreferences = inject(UserService).userPreferences;

  readonly deviceId: EventColumn = {
    fieldName: 'idDevice',
    headerName: 'Collar ID',
    compactModeSize: 7,
    ...importedNumber(CsvColumnParsers.integer, 'Device ID', 'CollarID'),
  };

  readonly acquisitionUtc: EventColumn = {
    ...utcColumn('acquisitionTime', 'Acq. Time [UTC]', 'UTC'),
    headerHoverText: 'Acquisition time (Universal time coordinated)',
  };

  /**
   * The spread brings in the field name 'acquisitionTime.lmt' and the translator. localTime sets
   * no header, so it has to be added here.
   */
  readonly acquisitionLmt: EventColumn = {
    ...this.localTime('acquisitionTime'),
    headerName: 'Acq. Time [LMT]',
    headerHoverText: 'Acquisition time (Local mean time)',
  };

  readonly sctsUtc: EventColumn = {
    ...utcColumn('scts', 'SCTS [UTC]', 'SCTS'),
    headerHoverText: 'Service center timestamp(Universal time coordinated)',
  };

  readonly sctsLmt: EventColumn = {
    ...this.localTime('scts'),
    headerName: 'SCTS [LMT]',
    headerHoverText: 'Service center timestamp(Local mean time)',
  };

  /**
   * The header stands after both spreads, so it wins over any header that they might set.
   */
  readonly origin: EventColumn = {
    ...translated('originCode', Translator.originCode),
    ...imported(CsvColumnParsers.originCode(), 'Origin', CsvColumnParsers.tessaryXOriginCode()),
    headerName: 'Origin',
    disableSort: true,
  };

  readonly transmitterId: EventColumn = {
    fieldName: 'idSensor',
    headerName: 'Transmitter ID',
    compactModeSize: 6,
    ...importedNumber(CsvColumnParsers.optionalInteger, 'Transmitter ID'),
  };

  readonly latitude: EventColumn = {
    ...translated('latitude', Translator.trimLatLonDecimals),
    headerName: 'Latitude [deg]',
  };
  readonly longitude: EventColumn = {
    ...translated('longitude', Translator.trimLatLonDecimals),
    headerName: 'Longitude [deg]',
  };
  readonly altitude: EventColumn = {
    fieldName: 'altitude',
    headerName: 'Altitude [m]',
    headerHoverText: 'Altitude above WGS84 ellipsoid',
  };

  /**
   * The cell is worked out from the whole row. The field name joins two fields and matches no
   * single stored one, hence no sorting.
   */
  readonly animal: EventColumn = {
    fieldName: 'idDevice,acquisitionTime',
    headerName: 'Animal',
    disableSort: true,
    translator: (row) => this.itemService.findAnimalNameOfEvent(row),
  };

  readonly synced: EventColumn = {
    fieldName: 'isSynced.desktop',
    headerName: 'Synced to Cloud',
    disableSort: true,
    // A row without the flag counts as not synced and reads 'local'.
    translator: ({ isSynced }) => (isSynced ? 'synced' : 'local'),
  };

  readonly collarName = this.deviceName('collar', 'Collar Name');
  readonly trapName = this.deviceName('trap', 'Trap Name');

  /**
   * Hidden by default. PagedTableState cuts the '.desktop' suffix off when this column sets the
   * order, so the request names 'downloadTs'.
   */
  readonly downloadTime: EventColumn = {
    fieldName: 'downloadTs.desktop',
    headerName: 'Download Time [UTC]',
    headerHoverText: 'Download time (Universal time coordinated)',
    hide: true,
    translator: ({ downloadTs }) => Translator.utcDate(downloadTs),
  };

  localTime(field: TimeField): EventColumn {
    // For 'scts' the field name becomes 'scts.lmt', and PagedTableState turns it back into 'scts'
    // for ordering. The preferences signal is read inside the translator, so each translation uses
    // the current settings.
    return { fieldName: `${field}.lmt`, translator: (row) => Translator.lmtDate(row[field], this.userPreferences()) };
  }

  /** Which channel measures an axis depends on the collar's type, so no stored field puts the rows in its order. */
  activityAxis(axis: 'x' | 'y' | 'z', fieldName: string): EventColumn {
    // Axis 'x' gives the header 'X' and the import name 'ActivityX'.
    const headerName = axis.toUpperCase();
    return {
      fieldName,
      headerName,
      headerHoverText: 'Average of movement in the past 5 minutes',
      disableSort: true,
      // The collar is looked up for each row, since rows of one table can come from different
      // devices. For an unknown device the translator gets undefined in its place.
      translator: (row) => Translator.activityOrientation(row, this.itemService.idMap.collar().get(row.idDevice), axis),
      ...importedNumber(CsvColumnParsers.optionalInteger, headerName, `Activity${headerName}`),
    };
  }

  private deviceName(kind: 'collar' | 'trap', headerName: string): EventColumn {
    return {
      fieldName: 'idDevice,idDevice',
      headerName,
      disableSort: true,
      // Both kinds look up the same idDevice, each in its own map. An id that the map lacks gives
      // undefined instead of an error.
      translator: ({ idDevice }) => this.itemService.idMap[kind]().get(idDevice)?.name,
    };
  }
}
