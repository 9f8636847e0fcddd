/*
 * Fills gaps in the user's map preferences and derives from them what the canvas paints. Both
 * completing functions lay the given values over defaults through `overlay`, one with the layer
 * switches alone, the other with the full set. `canvasToggles` and `endpointColors` then translate
 * preferences into drawing settings.
 */
import type { UserPreferencesDto } from '#common/records/account/preferences';

const layerDefaults = {
  positionsClustering: true,
  showMarkers: true,
  showTracks: true,
  tracksArrows: true,
  mapSpeciesIconToggle: true,
  mapLightConditionIconToggle: false,
  mapProvider: 0,
};

/** For maps that are shown without the user's preferences, or with only some of them. */
export const defaultMapPreferences = {
  ...layerDefaults,
  id: 1,
  scaleBar: true,
  mapMostRecentAmount: 50,
  newestMarkerIcon: 1,
  newestMarkerColor: 'ff0000',
  oldestMarkerIcon: 1,
  oldestMarkerColor: 'ffff00',
  positionsPrecision: 3,
} satisfies UserPreferencesDto;

/** The preference behind each layer switch. */
export const layerPreferences = {
  speciesIcon: 'mapSpeciesIconToggle',
  lightCondition: 'mapLightConditionIconToggle',
  tracks: 'showTracks',
  trackArrows: 'tracksArrows',
  markers: 'showMarkers',
  clustering: 'positionsClustering',
} as const;

export type MapLayerId = keyof typeof layerPreferences;

export interface UnifiedCanvasToggles {
  showMarkers: boolean;
  mapLightConditionToggle: boolean;
  /**
   * Stays on when light-condition icons replace the dots, as long as either of them is wanted.
   */
  showMortality: boolean;
  showTracks: boolean;
  mapSpeciesIconToggle: boolean;
  tracksArrows: boolean;
}

export interface EndpointColors {
  newest: string;
  oldest: string;
}

function overlay(defaults: UserPreferencesDto, preferences: UserPreferencesDto | null | undefined): UserPreferencesDto {
  // Null and undefined count as not given, since spreading them would wipe out a default; false
  // and 0 are kept. So `{ showTracks: null, showMarkers: false }` yields tracks on and markers
  // off.
  const given = Object.entries(preferences ?? {}).filter(([, value]) => value != null);
  return { ...defaults, ...Object.fromEntries(given) };
}

/** The copy that a map's switches change; it is never stored. */
export function workingPreferences(preferences: UserPreferencesDto): UserPreferencesDto {
  return overlay(layerDefaults, preferences);
}

export function completeMapPreferences(preferences: UserPreferencesDto | null | undefined): UserPreferencesDto {
  const completed = overlay(defaultMapPreferences, preferences);
  // A stored 0 passes through `overlay`, so it is replaced by 50 here.
  completed.mapMostRecentAmount ||= defaultMapPreferences.mapMostRecentAmount;
  return completed;
}

/** Light-condition icons take the place of the dots, and arrows need their tracks. */
export function canvasToggles(preferences: UserPreferencesDto): UnifiedCanvasToggles {
  // With markers and light conditions both on, the dots go off while light icons and mortality
  // marks stay on.
  const { showMarkers = false, showTracks = false, mapLightConditionIconToggle: showLight = false } = preferences;
  return {
    showMarkers: showMarkers && !showLight,
    mapLightConditionToggle: showLight,
    showMortality: showMarkers || showLight,
    showTracks,
    mapSpeciesIconToggle: preferences.mapSpeciesIconToggle ?? false,
    tracksArrows: showTracks && (preferences.tracksArrows ?? false),
  };
}

export function endpointColors({ newestMarkerColor, oldestMarkerColor }: UserPreferencesDto): EndpointColors {
  // The preferences hold colours without the hash sign. `||` also catches an empty string, which
  // `overlay` lets through.
  return { newest: `#${newestMarkerColor || 'ff0000'}`, oldest: `#${oldestMarkerColor || '00ff00'}` };
}
