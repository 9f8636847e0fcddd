/** Always written whole. */
export interface UserPreferencesDto {
  id?: number;

  // Dashboard
  acquisitionTimeAfter?: string;
  acquisitionTimeBefore?: string;
  amount?: number;
  /** What `amount` counts: "p" records, "d" days, "w" weeks, "M" months, "y" years. */
  unit?: string;
  lastReceptionSmallerXDays?: number;
  lastReceptionBiggerXDays?: number;

  // Map
  positionsClustering?: boolean;
  showTracks?: boolean;
  showMarkers?: boolean;
  tracksArrows?: boolean;
  scaleBar?: boolean;
  mapProvider?: number;
  newestMarkerIcon?: number;
  /** Six hexadecimal digits without "#". */
  newestMarkerColor?: string;
  oldestMarkerIcon?: number;
  oldestMarkerColor?: string;
  mapSpeciesIconToggle?: boolean;
  mapLightConditionIconToggle?: boolean;
  mapAcquisitionTimeFrom?: string;
  mapAcquisitionTimeTo?: string;
  mapMostRecentAmount?: number;
  mapMostRecentUnit?: string;
  positionsPrecision?: number;

  // Detail pages
  detailPositionCount?: number;

  // Visible table columns, as column numbers joined by ";"
  positionTableColumns?: string;
  mortalityTableColumns?: string;
  mortalityImplantTableColumns?: string;
  proximityTableColumns?: string;
  separationTableColumns?: string;
  trapTableColumns?: string;
  vaginalImplantTableColumns?: string;
  lastReceptionTableColumns?: string;
  collarTableColumns?: string;
  animalTableColumns?: string;

  // Time zone
  showLmt?: boolean;
  timezone?: string;
  /** "custom" means the zone named in `timezone`. */
  timezoneType?: string;
}

/** What the pages fill in as soon as they have loaded the record, and then write with it. */
export const loadedPreferenceDefaults = {
  scaleBar: true,
  showTracks: true,
  tracksArrows: true,
  positionsClustering: true,
  oldestMarkerIcon: 1,
  oldestMarkerColor: '00ff00',
  newestMarkerIcon: 1,
  newestMarkerColor: 'ff0000',
  positionsPrecision: 3,
  mapProvider: 0,
  detailPositionCount: 100,
  unit: 'p',
  amount: 10,
} satisfies UserPreferencesDto;

/** What stands for each preference that is absent. */
export const preferenceDefaults = {
  ...loadedPreferenceDefaults,
  showMarkers: true,
  mapSpeciesIconToggle: true,
  mapMostRecentAmount: 50,
  lastReceptionSmallerXDays: 7,
  lastReceptionBiggerXDays: 7,
} satisfies UserPreferencesDto;
