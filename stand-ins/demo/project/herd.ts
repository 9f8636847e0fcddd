/*
 * Describes the demo herd as plain data: which collar was worn by which animal, where, since when
 * and with what settings. Collars, tracks, schedules and events are derived from these entries
 * elsewhere, so a changed number here moves a whole history. Times are given as days before the
 * present, which keeps the project up to date whenever it is loaded. The order matters, since the
 * small project takes entries from the front and the first entry of an animal creates its record.
 */
import type { AnimalSex, DeploymentEndType, ShareRole } from '#common/records/enumerations/item';
import type { CoordinateDto } from '#common/records/geometry';
import type { DeviceItemDto } from '#common/records/items/device';
import type { ParameterValues } from '../devices';

/** The middle of the study area, in the Bohemian Forest. */
export const FOREST: CoordinateDto = { latitude: 49, longitude: 13.4 };

/**
 * One animal together with one deployment of it. An animal that changed collars therefore appears
 * in two entries, as 115 does, with the same id and home but other days.
 */
export interface Wearer {
  /**
   * Also picks the colour, the birth date, the field staff and the comment of the deployment, so a
   * new id changes all of these.
   */
  id: number;
  name: string;
  /**
   * Must be a key of habits. Range, weight and fix interval are looked up by it, and an unknown
   * species would throw when the collar is built.
   */
  species: string;
  sex: AnimalSex;
  /** Kilometres east and north of the middle of the study area. */
  home: [east: number, north: number];
  /** Days ago. */
  since: number;
  /**
   * Days ago as well, and thus smaller than since. Left out while the collar is still worn; 0
   * would count as left out for the deployment's end.
   */
  until?: number;
  /**
   * DEAD does more than label the end: it gives the animal a date of death, lets the collar go on
   * reporting, and leads to a mortality message.
   */
  endType?: DeploymentEndType;
  description?: string;
}

/**
 * One collar with what sets it apart from a freshly built device. What is left out falls back to a
 * default, so most entries need just an id, a type and a wearer.
 */
export interface HerdEntry {
  /**
   * The last two digits give the colour and the deployment id and must be unique in the herd. The
   * remainders by 4 and 7 also count: 41003 and 41007 leave 3 on division by 4 and so get a low
   * activity message.
   */
  id: number;
  type: string;
  /**
   * Without one the collar has no deployment and no events, and stays without the schedules and
   * fence of a deployment.
   */
  wearer?: Wearer;
  /** The roles of the demo account and of the colleague. Default: the demo account alone, as owner. */
  roles?: [demo?: ShareRole, colleague?: ShareRole];
  /** Days since the collar last reported. */
  silentFor?: number;
  /**
   * The track's last voltage. If it is missing, the id decides: 41002 leaves 3 on division by 7,
   * which gives 3.38 + 3 * 0.03 = 3.47.
   */
  voltage?: number;
  /**
   * Put on the demo account's share alone, so it has no effect where that account has no role.
   */
  label?: string;
  /**
   * Keys are subsystem and identifier, joined by a colon. Some switch on more than themselves:
   * 10:5 adds a proximity schedule and 14:2 a camera schedule, while 10:17 names the implant and
   * brings in the calving schedule. A 0 counts as not set.
   */
  user?: ParameterValues;
  /**
   * Laid over the built collar last, but before the deployment's schedules and fence are added.
   */
  fields?: Partial<DeviceItemDto>;
  /**
   * Sets parameter 11:1 on its own, and for a worn collar adds the fence rule and a schedule of
   * fixes every 30 minutes. The fence is sized by the species' home range.
   */
  hasFence?: boolean;
}

/** By species: metres of home range, kilograms, and minutes between fixes. */
export const habits: Record<string, [range: number, weight: number, fixMinutes: number]> = {
  'Red deer': [1900, 125, 60],
  'Roe deer': [600, 24, 120],
  Moose: [3200, 340, 120],
  'Grey wolf': [6500, 36, 60],
  'Red fox': [1100, 7, 120],
  'Eurasian lynx': [5000, 21, 120],
  'European wildcat': [1200, 5, 180],
  'Wild boar': [1500, 78, 60],
};

/**
 * Keeps the table below to one line per animal; the rarer properties go into more, which is spread
 * last and would replace the others.
 */
function wearer(
  id: number,
  name: string,
  species: string,
  sex: AnimalSex,
  home: Wearer['home'],
  since: number,
  more?: Partial<Wearer>,
): Wearer {
  return { id, name, species, sex, home, since, ...more };
}

/**
 * Shared by several entries. It is spread into each collar and not handed on, so changing one
 * collar leaves the others alone.
 */
const deactivated: Partial<DeviceItemDto> = { networkStatus: 'DEACTIVATED' };

/** The first six are the small project. */
export const herd: HerdEntry[] = [
  {
    id: 41001,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(101, 'Freya', 'Red deer', 'FEMALE', [0, 0], 320, {
      description: 'Lead hind of the Rachel herd, yellow ear tag 14',
    }),
    roles: ['OWNER', 'DATA_MANAGER'],
    label: 'Swap the camera card at recapture',
    hasFence: true,
    user: {
      '1:6': 4,
      '3:6': 21_600,
      '3:7': 64_800,
      '4:4': '1,20,1200',
      '6:10': 43_200_000,
      '6:33': 1,
      '7:1': 6,
      '10:5': 129,
      '10:37': '41003,41007',
      '10:18': 129,
      '10:17': 7101,
      '10:13': 129,
      '10:22': 7201,
      '10:24': 129,
      '10:38': '7301',
      '14:1': 1,
      '14:2': 3019,
      '20:1': 1,
    },
  },
  {
    id: 41002,
    type: 'Orbeth Birch Iridium',
    wearer: wearer(102, 'Kira', 'Eurasian lynx', 'FEMALE', [7, -5], 290, {
      description: 'Raised two kittens last summer',
    }),
    user: { '1:6': 4, '2:4': 1 },
  },
  {
    id: 41003,
    type: 'Orbeth Alder Globalstar',
    wearer: wearer(103, 'Baldur', 'Red deer', 'MALE', [2, 1.5], 300),
    voltage: 3.31,
    user: { '10:5': 1 },
  },
  { id: 41004, type: 'Orbeth Alder GSM', label: 'Spare, on the shelf in the field station' },
  {
    id: 41005,
    type: 'Orbeth Birch Iridium',
    wearer: wearer(105, 'Ronja', 'Grey wolf', 'FEMALE', [-6, 9], 210),
    roles: ['READER', 'OWNER'],
  },
  {
    id: 41006,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(106, 'Vaclav', 'Moose', 'MALE', [21, -12], 180),
    roles: [undefined, 'OWNER'],
  },
  {
    id: 41007,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(107, 'Hedda', 'Red deer', 'FEMALE', [-1.5, 1], 310),
    hasFence: true,
    user: { '10:5': 129, '10:18': 129, '10:17': 7102 },
  },
  {
    id: 41008,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(108, 'Runa', 'Red deer', 'FEMALE', [-9, 3], 280),
    roles: ['OWNER', 'READER'],
    user: { '14:1': 1, '14:2': 2084 },
  },
  {
    id: 41009,
    type: 'Orbeth Alder GSM',
    wearer: wearer(109, 'Hubertus', 'Red deer', 'MALE', [-13, 7], 260, { description: 'Twelve-point stag' }),
    silentFor: 3,
  },
  { id: 41010, type: 'Orbeth Alder IoT', wearer: wearer(110, 'Liv', 'Red deer', 'FEMALE', [11, -9], 190) },
  {
    id: 41011,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(111, 'Fenrir', 'Grey wolf', 'MALE', [-3, 11], 330, {
      description: 'Breeding male of the northern pack',
    }),
    roles: ['OWNER', 'DEVICE_MANAGER'],
    voltage: 3.27,
  },
  { id: 41012, type: 'Orbeth Birch Iridium', wearer: wearer(112, 'Saga', 'Grey wolf', 'FEMALE', [14, 5], 240) },
  {
    id: 41013,
    type: 'Orbeth Birch Globalstar',
    wearer: wearer(113, 'Milo', 'Eurasian lynx', 'MALE', [-15, -3], 340),
    silentFor: 12,
    voltage: 2.94,
    label: 'Battery low, plan a recapture',
  },
  {
    id: 41014,
    type: 'Orbeth Birch GSM',
    wearer: wearer(114, 'Tessa', 'Eurasian lynx', 'FEMALE', [4, -13], 150),
    roles: ['DEVICE_MANAGER', 'OWNER'],
  },
  { id: 41015, type: 'Orbeth Fernway Iridium', wearer: wearer(115, 'Hazel', 'Roe deer', 'FEMALE', [-5, -7], 270) },
  {
    id: 41016,
    type: 'Orbeth Fernway Iridium',
    wearer: wearer(116, 'Bramble', 'Roe deer', 'MALE', [5, -4], 250, { until: 2, endType: 'DEAD' }),
    user: { '6:10': 21_600_000 },
  },
  { id: 41017, type: 'Orbeth Birch GSM', wearer: wearer(117, 'Willow', 'Roe deer', 'FEMALE', [-8, -9], 230) },
  {
    id: 41018,
    type: 'Orbeth Alder GSM',
    wearer: wearer(118, 'Berta', 'Wild boar', 'FEMALE', [-11, -11], 220),
    hasFence: true,
  },
  {
    id: 41019,
    type: 'Orbeth Alder Globalstar',
    wearer: wearer(119, 'Gustav', 'Wild boar', 'MALE', [-2, -12], 280, { until: 45, endType: 'DROP_OFF_ACTIVATED' }),
    fields: { airtimeNetworkStatusChangeRequested: 'DEACTIVATED' },
  },
  {
    id: 41020,
    type: 'Orbeth Alder IoT',
    wearer: wearer(120, 'Trude', 'Wild boar', 'FEMALE', [9, -15], 170),
    roles: ['DATA_MANAGER', 'OWNER'],
  },
  {
    id: 41021,
    type: 'Orbeth Cedar UHF',
    wearer: wearer(121, 'Pippin', 'Red fox', 'MALE', [-14, -8], 200),
    silentFor: 26,
  },
  {
    id: 41022,
    type: 'Orbeth Cedar UHF',
    wearer: wearer(122, 'Minka', 'European wildcat', 'FEMALE', [-18, 1], 160),
    silentFor: 8,
  },
  {
    id: 41023,
    type: 'Orbeth Alder Iridium',
    wearer: wearer(123, 'Elka', 'Moose', 'FEMALE', [17, -4], 300),
    hasFence: true,
  },
  {
    id: 41024,
    type: 'Orbeth Birch Iridium',
    wearer: wearer(115, 'Hazel', 'Roe deer', 'FEMALE', [-5, -7], 480, { until: 271, endType: 'REMOVED' }),
    fields: deactivated,
    voltage: 3.05,
  },
  { id: 41025, type: 'Orbeth Alder Iridium', label: 'Back from refurbishment', fields: deactivated },
  { id: 41026, type: 'Orbeth Birch Globalstar', fields: deactivated },
];
