import type {
  ActivityModeCode,
  ExtendedMessageType,
  FixType,
  MortalityEventStatus,
  MortalityStatus,
  OriginCode,
} from '../enumerations/event';
import type { PageRequest } from '../paging';

/** A query for events of one type. Times are ISO-8601 texts, bounds are inclusive, and an empty field restricts nothing. */
export interface EventRequestDto extends PageRequest {
  deviceIds?: number[];
  animalIds?: number[];
  /** Only events whose `idData` is greater. */
  gtId?: number;
  /** Only the newest so many events of each device or animal. */
  lastX?: number;
  afterUTC?: string;
  beforeUTC?: string;
  afterSCTS?: string;
  beforeSCTS?: string;
  originCodes?: OriginCode[];
  extendedMessageTypes?: ExtendedMessageType[];
  /** The columns to answer; all of them when absent or empty. */
  columnKeywordsList?: string[];

  // Positions and virtual-fence events
  minLatitude?: number;
  maxLatitude?: number;
  minLongitude?: number;
  maxLongitude?: number;

  // Positions
  minAltitude?: number;
  maxAltitude?: number;
  showInvalidPositions?: boolean;
  fixTypeSearch?: FixType[];
  mortalityStatusCodes?: MortalityStatus[];
  deployedOnly?: boolean;

  // One other type each
  statusSearch?: MortalityEventStatus[];
  vfEntered?: boolean;
  modeCodes?: ActivityModeCode[];

  // Known to the local database only
  afterDTS?: string;
  beforeDTS?: string;
  onlyLocal?: boolean;
  doHideSystemLogs?: boolean;
}
