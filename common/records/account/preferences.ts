/** Always written whole. The pages fill in their own default for a preference that is absent. */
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
