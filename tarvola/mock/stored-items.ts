/*
 * Holds fixed records of three collars and their cameras, both keyed by collar id. Small helpers
 * turn counts and positions in one list of people into shares, airtime owners and notification
 * rules, so the same person has the same address throughout. The collars are partial records, to
 * be completed with fields such as schedules and parameters. Two cameras reuse the shares array of
 * their collar, which is why the collars must be defined first.
 */
import type { NotificationRuleDto } from '#common/records/account/notification';
import type { ShareRole } from '#common/records/enumerations/item';
import type { CollarDto, DeviceDto } from '#common/records/items/device';
import type { ShareDto } from '#common/records/items/share';
import { inFieldOrder } from './field-order';
import { olderAlderFirmware } from './firmware';
import { storedEntry } from './parameters/parameter-values';

// What the cloud knows of the collars and their cameras, apart from their configuration.

const people = [
  'Ada Berg',
  'Ben Cole',
  'Cleo Dahl',
  'Dan Eklund',
  'Eva Frost',
  'Finn Grau',
  'Gia Holt',
  'Hugo Ives',
  'Ida Juhl',
];
/**
 * Only the first space becomes a dot, so a name of three words would keep a space in its address.
 * A position outside the list throws.
 */
const emailOf = (person: number) => `${people[person].toLowerCase().replace(' ', '.')}@example.org`;

/**
 * Deals out people from the start of the list, owners first: shares(2, 3) makes persons 0 and 1
 * owners and 2 to 4 managers. The counts may add up to nine at most, which shares(0, 8, 1)
 * reaches.
 */
function shares(owners: number, managers: number, readers = 0): ShareDto[] {
  const times = (length: number, role: ShareRole) => Array.from({ length }, () => role);
  const roles = [...times(owners, 'OWNER'), ...times(managers, 'DEVICE_MANAGER'), ...times(readers, 'READER')];
  return roles.map((role, person) => ({ email: emailOf(person), role }));
}

/**
 * Takes positions in the list of people and keeps their order in both results, so an address and a
 * name at the same place belong together.
 */
function airtimeOwners(...owners: number[]) {
  return { airtimeOwnerEmails: owners.map(emailOf), airtimeOwnerNames: owners.map((person) => people[person]) };
}

/**
 * The collarId must repeat the key under which the record stands, since nothing here derives one
 * from the other.
 */
function notifiedOfAll(
  id: number,
  collarId: number,
  notificationAddressId: number,
  person: number,
): NotificationRuleDto[] {
  // A list of one rule with each kind of event switched on, ready to serve as a collar's
  // notifications.
  return [
    {
      id,
      collarId,
      notificationAddressId,
      notificationAddressValue: emailOf(person),
      notificationAddressType: 'EMAIL',
      activity: true,
      gpsPosition: true,
      gsmQuality: true,
      mortality: true,
      mortalityImplant: true,
      proximity: true,
      separation: true,
      trapEvent: true,
      vaginalImplant: true,
      virtualFence: true,
      command: true,
    },
  ];
}

/**
 * The const assertion keeps the texts as literal types. Widened to string, they would not pass the
 * check against CollarDto where they are spread.
 */
const anyCollar = {
  role: 'DEVICE_MANAGER',
  movebankForwardingStatus: 'OFF',
  esriForwardingStatus: 'NOT_AVAILABLE',
} as const;
/**
 * Serves 36976 and 36978. Collar 39923 starts from anyCollar instead, because its frequency,
 * communication type and network status all differ.
 */
const globalstarCollar = {
  ...anyCollar,
  beaconFrequency: 151_000_000,
  comType: 'GLOBALSTAR',
  networkStatus: 'DEACTIVATED',
} as const;

/**
 * Also names fields that the records below do not hold, such as parameterDataList, schedules and
 * cameraId, so it describes the completed collar.
 */
export const collarFieldOrder = `
  id deviceTypeId deviceTypeCustomerName deviceTypeActivityChannelOrientations firmwareVersionId parameterDataList
  beaconFrequency name description role shares colorRgbCode comId comType distanceLastPosition lastReception
  lastReceptionDataEventType lastPositionAcquisitionTime positionCount lastPositionLatitude lastPositionLongitude
  lastPositionBackupVoltage lastPositionMainVoltage notifications schedules virtualFenceConstructionRules
  internalDropOffId externalDropOffId deployments availableEventUploadCount externalDropOffRadioFiringParameterData
  internalDropOffRadioFiringParameterData dataPlan networkStatus airtimeNetworkStatusChangeRequested
  airtimeOwnerEmails airtimeOwnerNames movebankForwardingStatus esriForwardingStatus cameraId
`;

/**
 * The records differ on purpose in what they leave out: 36976 has no last position and no
 * deployments, 36978 has a deployment without an end, and 39923 has two ended ones, of which one
 * gives an endType. The satisfies check keeps the exact keys and fields, so storedCameras can read
 * shares without testing for undefined.
 */
export const storedCollars = {
  36976: {
    ...globalstarCollar,
    firmwareVersionId: olderAlderFirmware.id,
    shares: shares(2, 3),
    colorRgbCode: '#ea30ee',
    comId: '0-3259114',
    lastReception: '2025-05-21T09:50:41Z',
    lastReceptionDataEventType: 'MORTALITY',
    positionCount: 1689,
    deployments: [],
    availableEventUploadCount: 491_865,
    airtimeNetworkStatusChangeRequested: 'ACTIVATED',
  },
  36978: {
    ...globalstarCollar,
    description: 'dasddddd',
    shares: shares(1, 5),
    colorRgbCode: '#7a63a3',
    comId: '0-3257340',
    distanceLastPosition: 0,
    lastReception: '2025-03-27T08:29:29Z',
    lastReceptionDataEventType: 'COLLAR_LOG',
    lastPositionAcquisitionTime: '2024-12-09T08:39:00Z',
    positionCount: 748,
    lastPositionLatitude: 30.802753,
    lastPositionLongitude: 73.44242,
    lastPositionBackupVoltage: 0,
    lastPositionMainVoltage: 0,
    notifications: notifiedOfAll(539_769, 36978, 516_337, 5),
    deployments: [
      {
        id: 17193,
        collarId: 36978,
        animalId: 17191,
        animalName: 'Animal with Collar 36978',
        startDate: '2024-09-26T00:00:00.000Z',
        wildlifeAccess: true,
      },
    ],
    availableEventUploadCount: 211_563,
    ...airtimeOwners(1, 0),
  },
  39923: {
    ...anyCollar,
    beaconFrequency: 150_000_000,
    shares: shares(0, 8, 1),
    colorRgbCode: '#3144fa',
    comId: '300434063290590',
    comType: 'IRIDIUM',
    lastReception: '2026-04-14T10:31:42Z',
    lastReceptionDataEventType: 'GPS_POSITION',
    positionCount: 16132,
    notifications: notifiedOfAll(537_648, 39923, 516_354, 3),
    internalDropOffId: 12639,
    externalDropOffId: 7900,
    deployments: [
      {
        id: 74647,
        collarId: 39923,
        animalId: 74645,
        animalName: 'American Black Bear 39923',
        startDate: '2020-01-01T00:00:00.000Z',
        endDate: '2025-09-24T23:59:59.999Z',
        wildlifeAccess: true,
        endType: 'REMOVED',
      },
      {
        id: 77341,
        collarId: 39923,
        animalId: 77339,
        animalName: 'Bird 39923',
        startDate: '2025-11-01T00:00:00.000Z',
        endDate: '2025-11-18T23:59:59.999Z',
        wildlifeAccess: true,
      },
    ],
    availableEventUploadCount: 477_353,
    externalDropOffRadioFiringParameterData: 'Radio',
    internalDropOffRadioFiringParameterData: 'Radio',
    dataPlan: 'POOLED_THREE_KBYTE',
    networkStatus: 'ACTIVATED',
    ...airtimeOwners(0, 3),
  },
} satisfies Record<number, Partial<CollarDto>>;

/**
 * Whatever is passed in fields overrides the defaults, so the empty parameter list holds only for
 * a camera that brings none. Without an updateTs the record has no such key, as with camera 1.
 */
function camera(id: number, fields: Partial<DeviceDto>): DeviceDto {
  return inFieldOrder(
    { id, parameterDataList: [], name: `Camera ${id}`, role: 'DEVICE_MANAGER', ...fields },
    'id deviceTypeId deviceTypeCustomerName parameterDataList updateTs',
  );
}

/**
 * Called without data, it gives an entry with no data key: the camera has the parameter but no
 * value for it.
 */
const factory = (id: string, data?: string) => storedEntry(id, data, false);
/**
 * Gives a pair, the factory entry and then a user entry that holds no value, so the call has to be
 * spread into the list. A value of '0' is kept, because storedEntry leaves out only undefined.
 */
const settable = (id: string, data?: string) => [factory(id, data), storedEntry(id, undefined, true)];

/** By the id of their collar. */
export const storedCameras = {
  36976: camera(1, { shares: shares(1, 4, 1) }),
  36978: camera(3019, {
    deviceTypeId: '62a0532667a4b86f63c16e40',
    deviceTypeCustomerName: 'Orbeth Hazel',
    parameterDataList: [factory('c87', '0,1.2.4'), ...settable('dee'), ...settable('e07', '0'), factory('e0a')],
    updateTs: '2026-04-25T08:21:53.256Z',
    shares: storedCollars[36978].shares,
  }),
  39923: camera(2084, {
    deviceTypeId: '62a0532667a4b86f63c16e3e',
    deviceTypeCustomerName: 'Orbeth Camera V2 Foxeer',
    parameterDataList: [factory('c87', '8101,2.3.2'), factory('ded'), ...settable('dee'), ...settable('def')],
    updateTs: '2026-04-25T08:21:56.592Z',
    shares: storedCollars[39923].shares,
  }),
};
