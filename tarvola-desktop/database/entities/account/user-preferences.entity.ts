/*
 * Maps a user's display preferences between the record and one wide table row. One function
 * translates a record into columns and serves synchronising, updating and listing the columns, so
 * these three cannot drift apart. `toDto` is its counterpart and has to be kept in step by hand.
 */
import type { UserPreferencesDto } from '#common/records/account/preferences';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Lib } from '#desktop/support/lib';
import { Column, Table } from '../../schema/decorators';
import { orNull, pick, present, rowOf } from '../row-fields';

/**
 * Preferences with the same name and type in record and row. A new one of this kind needs an entry
 * here and a column in the class; the conversions then pick it up by themselves.
 */
const FIELDS = [
  'amount',
  'unit',
  'positionsClustering',
  'showTracks',
  'showMarkers',
  'tracksArrows',
  'scaleBar',
  'mapProvider',
  'newestMarkerIcon',
  'newestMarkerColor',
  'oldestMarkerIcon',
  'oldestMarkerColor',
  'positionsPrecision',
  'detailPositionCount',
  'positionTableColumns',
  'mortalityTableColumns',
  'mortalityImplantTableColumns',
  'proximityTableColumns',
  'separationTableColumns',
  'trapTableColumns',
  'vaginalImplantTableColumns',
  'lastReceptionTableColumns',
  'collarTableColumns',
  'animalTableColumns',
  'showLmt',
  'timezone',
  'timezoneType',
  'mapSpeciesIconToggle',
  'mapAcquisitionTimeFrom',
  'mapAcquisitionTimeTo',
  'mapMostRecentAmount',
  'mapMostRecentUnit',
  'lastReceptionBiggerXDays',
  'lastReceptionSmallerXDays',
] as const;

/**
 * Adds to the plain fields those that differ in the table: two times that are stored as numbers,
 * and one toggle that has another name there. A field added here must also be turned back in
 * `toDto`.
 */
const columnsOf = (dto: UserPreferencesDto) => ({
  ...pick(dto, FIELDS),
  acquisitionTimeAfter: ConvertUtil.stringToTime(dto.acquisitionTimeAfter),
  acquisitionTimeBefore: ConvertUtil.stringToTime(dto.acquisitionTimeBefore),
  mapLightConditionToggle: dto.mapLightConditionIconToggle,
});

@Table('user_preferences_entity')
export class UserPreferencesEntity {
  /**
   * Comes from the synchronised record. `updateFromDto` leaves it out, so a local change keeps the
   * stored number.
   */
  @Column('integer') id?: number;
  @Column('text') userEmail!: string;
  @Column('integer') acquisitionTimeAfter?: number;
  @Column('integer') acquisitionTimeBefore?: number;
  @Column('integer') amount?: number;
  @Column('text') unit?: string;
  @Column('boolean') positionsClustering?: boolean;
  @Column('boolean') showTracks?: boolean;
  @Column('boolean') showMarkers?: boolean;
  @Column('boolean') tracksArrows?: boolean;
  @Column('boolean') scaleBar?: boolean;
  @Column('integer') mapProvider?: number;
  @Column('integer') newestMarkerIcon?: number;
  @Column('text') newestMarkerColor?: string;
  @Column('integer') oldestMarkerIcon?: number;
  @Column('text') oldestMarkerColor?: string;
  @Column('integer') positionsPrecision?: number;
  @Column('integer') detailPositionCount?: number;
  @Column('text') positionTableColumns?: string;
  @Column('text') mortalityTableColumns?: string;
  @Column('text') mortalityImplantTableColumns?: string;
  @Column('text') proximityTableColumns?: string;
  @Column('text') separationTableColumns?: string;
  @Column('text') trapTableColumns?: string;
  @Column('text') vaginalImplantTableColumns?: string;
  @Column('text') lastReceptionTableColumns?: string;
  @Column('text') collarTableColumns?: string;
  @Column('text') animalTableColumns?: string;
  @Column('boolean') showLmt?: boolean;
  @Column('text') timezone?: string;
  @Column('text') timezoneType?: string;
  /**
   * `fromDto` sets this to false and `syncColumns` lists it, so a synchronised row carries that
   * value along with its preferences.
   */
  @Column('boolean') doUpload!: boolean;
  @Column('boolean') mapSpeciesIconToggle?: boolean;
  // Unlike the dashboard's two times, the map's are stored as the record's texts.
  @Column('text') mapAcquisitionTimeFrom?: string;
  @Column('text') mapAcquisitionTimeTo?: string;
  @Column('integer') mapMostRecentAmount?: number;
  @Column('text') mapMostRecentUnit?: string;
  @Column('integer') lastReceptionSmallerXDays?: number;
  @Column('integer') lastReceptionBiggerXDays?: number;
  /** `mapLightConditionIconToggle` in the record. */
  @Column('boolean') mapLightConditionToggle?: boolean;

  /**
   * Converts an empty record just to learn the column names. This relies on `pick` keeping a key
   * for a field that the record lacks.
   */
  static syncColumns() {
    return ['id', ...Object.keys(columnsOf({})), 'doUpload'];
  }

  static fromDto(dto: UserPreferencesDto): UserPreferencesEntity {
    return rowOf(UserPreferencesEntity, { ...columnsOf(dto), id: dto.id, userEmail: Lib.userEmail, doUpload: false });
  }

  /** Replaces the whole set: a preference that the record lacks is emptied. */
  static updateFromDto(dto: UserPreferencesDto) {
    // Null is what empties a column, so absent fields are turned from undefined into null. `{
    // mapLightConditionIconToggle: false }` gives `mapLightConditionToggle: false` and null for
    // the rest, `showTracks` and both times included.
    return orNull(columnsOf(dto));
  }

  /**
   * Reverses `columnsOf`. Emptied columns are left out of the record altogether, while a stored
   * false remains.
   */
  toDto(): UserPreferencesDto {
    return present({
      ...pick(this, ['id', ...FIELDS]),
      acquisitionTimeAfter: ConvertUtil.timeToString(this.acquisitionTimeAfter),
      acquisitionTimeBefore: ConvertUtil.timeToString(this.acquisitionTimeBefore),
      mapLightConditionIconToggle: this.mapLightConditionToggle,
    });
  }
}
