/*
 * Small tables and fallback rules turn an event type into the names, paths, filters and requests
 * used for it. Most spellings start from `toString`: titles and hyphenated names look in their
 * table of exceptions first, and storage keys build on the lower-case form. A change to `toString`
 * therefore reaches routes, titles and keys together. The request methods work on copies and leave
 * the caller's request as it was.
 */
import { EventHelpGeneric } from '#common/channel/event-help-generic';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { EventType } from '#common/records/enumerations/event';
import type { EventRequestDto } from '#common/records/events/event-request';
import { lowerCaseFirstLetter } from '#common/text';

export interface EventPageDetail {
  title: string;
  path: string;
  tag: string;
}

/**
 * Tables of this type may leave types out; the method that reads the table supplies the fallback.
 */
type ByType<Value> = Partial<Record<EventType, Value>>;
type Ids = readonly (number | null | undefined)[];

/**
 * The full `Record` makes the compiler demand an entry here for every event type.
 */
const pages: Record<EventType, EventPageDetail> = {
  Position: { title: 'Positions', path: 'positions', tag: 'POS' },
  Mortality: { title: 'Mortalities', path: 'mortalities', tag: 'MOR' },
  MortalityImplant: { title: 'Mortality Implants', path: 'mortality-implants', tag: 'MIT' },
  Separation: { title: 'Separations', path: 'separations', tag: 'SEP' },
  Proximity: { title: 'Proximities', path: 'proximities', tag: 'PRX' },
  VaginalImplant: { title: 'Vaginal Implants', path: 'vaginal-implants', tag: 'VIT' },
  Activity: { title: 'Activities', path: 'activities', tag: 'ACT' },
  CollarLog: { title: 'Collar Logs', path: 'collar-logs', tag: 'LOG' },
  Trap: { title: 'Trap Events', path: 'trap-events', tag: 'TRAP' },
  VirtualFence: { title: 'Virtual Fence', path: 'virtual-fence-events', tag: 'VFE' },
};

const titles: ByType<string> = {
  MortalityImplant: 'Mortality Implant',
  VaginalImplant: 'Vaginal Implant',
  VirtualFence: 'Virtual Fence',
  CollarLog: 'Log',
};

/**
 * A type without an entry gets its lower-case form, so Separation becomes "separation" and
 * Activity "activities".
 */
const hyphenNames: ByType<string> = {
  MortalityImplant: 'mortality-implant',
  VaginalImplant: 'vaginal-implant',
  VirtualFence: 'virtual-fence',
  Position: 'positions',
};

const commonFilters = ['utc', 'lastXRecords', 'scts', 'origin', 'localData', 'downloadTs'];
const furtherFilters: ByType<string[]> = {
  Mortality: ['mortalityType'],
  CollarLog: ['showSystemLog'],
  Separation: ['description'],
  VaginalImplant: ['description'],
  VirtualFence: ['latitude', 'vfStatus'],
};

const typesOfDeviceData: Partial<Record<DeviceDataType, EventType>> = {
  MORTALITY_IMPLANT: 'MortalityImplant',
  PROXIMITY: 'Proximity',
  SEPARATION: 'Separation',
  VAGINAL_IMPLANT: 'VaginalImplant',
  POSITION: 'Position',
  ACTIVITY: 'Activity',
  MORTALITY: 'Mortality',
  COLLAR_LOGS: 'CollarLog',
};

/** How each type of event is spelled in routes, titles and storage keys. */
export class EventTypeHelper extends EventHelpGeneric {
  static statusEvents(): EventType[] {
    return ['MortalityImplant', 'Proximity', 'Separation', 'VaginalImplant', 'VirtualFence', 'Activity'];
  }

  static override toString(type?: EventType): string | undefined {
    // Apart from Activity, a type is returned as it is if `EventHelpGeneric.all()` knows it. An
    // unset or unknown type gives undefined, which the callers below turn into the empty text.
    return type === 'Activity' ? 'Activities' : EventHelpGeneric.all().find((known) => known === type);
  }

  static toTitleString(type: EventType): string {
    return titles[type] ?? EventTypeHelper.toString(type) ?? '';
  }

  static toPageTitle(type: EventType): string {
    // "Activities" is already a plural and stands alone, whereas Separation becomes "Separation
    // Events" and CollarLog "Log Events".
    return EventTypeHelper.toTitleString(type) + (type === 'Activity' ? '' : ' Events');
  }

  static toLowerCaseString(type: EventType): string {
    return lowerCaseFirstLetter(EventTypeHelper.toString(type) ?? '');
  }

  static toHyphenString(type: EventType): string {
    return hyphenNames[type] ?? EventTypeHelper.toLowerCaseString(type);
  }

  static toKey(type: EventType, suffix: string): string {
    // The suffix "Page" adds nothing: Position with "Page" gives "positionEvents", and with
    // "Filter" it gives "positionEventsFilter".
    return `${EventTypeHelper.toLowerCaseString(type)}Events${suffix === 'Page' ? '' : suffix}`;
  }

  static filtersToDisplay(type: EventType): string[] {
    // Trap shares none of the further filters and has its own short list. Each call builds a new
    // array, so a caller may change the result without touching the tables.
    return type === 'Trap' ? ['lastXRecords', 'utc-trap'] : [...commonFilters, ...(furtherFilters[type] ?? [])];
  }

  static toPageDetail(type: EventType): EventPageDetail {
    // The type promises an entry, so the fallback serves values from outside that promise at run
    // time.
    return pages[type] ?? { title: '', path: '', tag: '' };
  }

  static fromDeviceData(dataType: DeviceDataType): EventType | undefined {
    return typesOfDeviceData[dataType];
  }

  /** A copy of the request that asks for these animals only. */
  static setAnimalRequest<Request extends EventRequestDto>(ids: Ids, request: Request): Request {
    return withIds(request, 'animalIds', ids);
  }

  /** A copy of the request that asks for these devices only. */
  static setDeviceRequest<Request extends EventRequestDto>(ids: Ids, request: Request): Request {
    return withIds(request, 'deviceIds', ids);
  }
}

function withIds<Request extends EventRequestDto>(
  request: Request,
  field: 'animalIds' | 'deviceIds',
  ids: Ids,
): Request {
  // Both id fields are removed before one is set, so a request never asks for animals and devices
  // at once. The deep copy keeps nested parts of the original untouched too.
  const copy = structuredClone(request);
  delete copy.animalIds;
  delete copy.deviceIds;
  // `filter(Boolean)` drops null, undefined and also 0: [4, null, 0, 7] becomes [4, 7]. If no id
  // remains, the field is an empty list, not absent.
  return Object.assign(copy, { [field]: ids.filter(Boolean) });
}
