/*
 * Defines the shape of the filter form's value and of the request built from it. Many field names
 * are composed from a few lists, so adding a name to a list adds its related fields as well. Where
 * form and request share a name or a type, values can be copied across without conversion.
 */
import type { EventRequestDto } from '#common/records/events/event-request';

/**
 * Each axis brings its own set of fields: `utc` gives `utcMode`, `utcFrom`, `utcTo`,
 * `utcRecentUnit` and `utcRecentValue`.
 */
export type TimeAxis = 'utc' | 'scts' | 'dts';
export type TimeFilterMode = 'time-span' | 'time-span-lmt' | 'recent' | 'last-x';
export type FixTypeMode = 'SHOW_ALL' | 'HIDE_INVALID' | 'AT_LEAST_3D';
/**
 * Typed counts may arrive as text, while those from preferences are numbers.
 */
export type Count = number | string;

/**
 * The names hold in both the form and the request. `as const` lets the field types below be
 * derived from the list.
 */
export const coordinateBounds = [
  'minLatitude',
  'maxLatitude',
  'minLongitude',
  'maxLongitude',
  'minAltitude',
  'maxAltitude',
] as const;

/** The filters of the item lists. They have the same names in the form and in the request. */
export interface ItemFilters {
  deviceType: string[];
  groups: string[];
  comType: string[];
  collarAttached: boolean;
  sex: string[];
  species: string[];
  networkStatus: string[];
  lastReceptionDate: string;
  lastReceptionUnit: 'after' | 'before' | '';
}

/** What the page filters ask for. */
export interface EventFilterRequest extends EventRequestDto, Partial<ItemFilters> {
  fixTypeMode?: FixTypeMode;
}

/**
 * Each name yields a switch, such as `originFilterEnabled`. The date and unit of the last
 * reception are excluded because they share the single name `lastReception`.
 */
type FilterName =
  | TimeAxis
  | Exclude<keyof ItemFilters, `lastReception${string}`>
  | 'lastXRecords'
  | 'lastReception'
  | 'deployedOnly'
  | 'origin'
  | 'fixType'
  | 'mapFixType'
  | 'vfEntered'
  | 'mortalityStatus'
  | 'mortalityType'
  | 'description'
  | 'animalName'
  | 'deviceIds'
  | 'coordinates';

/**
 * The local spans have From and To fields only; their mode is one of the values of the axis they
 * belong to.
 */
type PageFilterFields = ItemFilters &
  Record<
    `${FilterName}FilterEnabled` | 'hideInvalidPositions' | 'onlyLocalData' | 'showSystemLog' | 'vfEntered',
    boolean
  > &
  Record<`${TimeAxis}Mode`, TimeFilterMode> &
  Record<`${'lmt' | 'sctsLmt' | 'dtsLmt'}${'From' | 'To'}`, string> &
  Record<`${TimeAxis}${'From' | 'To' | 'RecentUnit'}` | (typeof coordinateBounds)[number] | 'animalName', string> &
  Record<`${TimeAxis}RecentValue` | 'lastXRecords', Count> & {
    /**
     * This type and some of those below are taken from the request, so a change there shows up
     * here at compile time.
     */
    origin: EventRequestDto['originCodes'];
    fixType: EventRequestDto['fixTypeSearch'];
    mapFixType: FixTypeMode;
    mortalityStatus: EventRequestDto['mortalityStatusCodes'];
    mortalityType: EventRequestDto['statusSearch'];
    description: EventRequestDto['extendedMessageTypes'];
    deviceIds: number[];
  };

/** The value of the page filters' form. A filter keeps its values while it is switched off. */
export type PageFilterState = { [Field in keyof PageFilterFields]?: PageFilterFields[Field] | null };
