/*
 * Describes, for each mock collar, which factory and user parameters it reports and with what
 * values. Values are built in layers by object spread, from catalogue defaults through what
 * related collars share to a single collar's own read, and the later layer wins. Id lists are
 * derived separately from the config tables or written out, so a factory object can hold values
 * that its list does not name. The Alder collars are fixed records keyed by device number, while a
 * Birch is built on request for the number given.
 */
import { adminGlobalstarConfigs, birchConfigs, earlierIridiumConfigs, laterBirchIds } from './admin-configs';
import { idsWith } from './config-table';
import { globalstarConfigs, iridiumConfigs } from './customer-configs';
import { idList, inDeviceOrder, without } from './parameter-ids';
import { defaultsOf, type HeldParameters, values } from './parameter-values';

// What each collar holds. An administrator sees the whole read; a customer's collar stores a part of another read.

const gated = 'fc3a fc42 fc46 fc4a';

/**
 * Values given as a list go with the ids of the range one by one: three for 'cae-cb0'.
 */
const anyAlder = values({
  'c8a c8b': 'Release ',
  c89: '25',
  'c8f c91 cbb-cc1 cc7 cc8 ced d08 d09 d12 d18 d6f-d71 dca': '0',
  c92: '4012638208',
  'cae-cb0': [512, 128, 4096],
  cd6: '8',
  d58: '-125',
  c94: '0',
  'c95-ca2': '1',
  'ca3-ca9': '0',
});
/**
 * The gated ids have defaults in the catalogue, so their undefined has to come after the defaults.
 */
const anyGlobalstar = {
  ...defaultsOf(adminGlobalstarConfigs),
  ...anyAlder,
  ...values({ c82: '1.8.3.0', c8e: '4293918719', [gated]: undefined }),
};

/**
 * In this read fc4e is db5 times 1000 (3019 and 3019000), and d27 is a multiple of its catalogue
 * factor: 6864 = 26 * 264. Keep such pairs consistent when changing one.
 */
const read36978 = {
  ...anyGlobalstar,
  ...values({
    'c80 c83': '36978',
    c81: '7115',
    c84: '831469632',
    c85: '-4',
    c86: '8369,1.4.0',
    c87: '9564,4.2.6',
    c89: '26',
    cb3: '53760',
    cb8: '150',
    cda: '146200000',
    cdb: '157200000',
    d06: '0-3257340',
    'd22 d59 d64': '1',
    d27: '6864',
    d56: '60000',
    d5c: '581120',
    d68: '1234',
    d70: '71680',
    d77: '10483,12345,23456',
    db5: '3019',
    fc4e: '3019000',
  }),
};

/**
 * The version at the end of c87 and the 3620 in c88 agree with the firmware and voltage that the
 * mock connection test expects of the administrator's record.
 */
const read36976 = {
  ...anyGlobalstar,
  ...values({
    'c80 c83': '36976',
    c81: '8915',
    c84: '831470134',
    'c85 d77': undefined,
    c86: '7800,1.3.9',
    c87: '8840,3.7.6',
    c88: '3620',
    c8a: 'Release',
    c8f: '126',
    c90: '3660',
    'c94-c9a': [85, 74, 0, 0, 159, 159, 159],
    'c9b-ca4 d3e': '0',
    ca5: '32',
    cab: '830875227,f1ffffff,830875086,f1ffffff,830875075,f1ffffff,830874985,f1ffffff',
    cb3: '1944',
    cb8: '735',
    cc7: '8',
    cda: '145700000',
    cdb: '156500000',
    cec: '789004800',
    d06: '0-3259114',
    d09: '5',
    d18: '242450432',
    d27: '165000',
    d3f: '1',
    d56: '15000',
    d5c: '92',
  }),
};

/**
 * Starts from the customer's Iridium defaults, which have no c8e, so that value is set here.
 * Unlike the Globalstar reads, it keeps the defaults of the gated ids where it sets none of its
 * own, such as 14 for fc42.
 */
const read39923 = {
  ...defaultsOf(iridiumConfigs),
  ...anyAlder,
  ...values({
    'c80 c83': '39923',
    c81: '0',
    c82: '1.7.3.2',
    c84: '831473588',
    c86: '9203,1.4.3',
    c87: '9484,4.1.5',
    'c88 c90': '3660',
    c8e: '387550',
    'c9a-ca2 d21': '0',
    cb3: '1',
    cb8: '260',
    cd4: '150000000',
    cda: '140600000',
    cdb: '151400000',
    cec: '789004800',
    d0d: '43200000',
    d18: '5832704',
    d27: '3960',
    'd35 d37': '4',
    d36: '300434063290590',
    d56: '120000',
    d57: '2000',
    'd59 d64': '1',
    d5c: '0',
    d68: '4444',
    d69: '1800000',
    d71: '3',
    d76: '39922',
    d77: '1002',
    db5: '2084',
    fc46: '24',
    fc4a: '2000',
    fc4e: '2084000',
  }),
};

const user36976 = values({ c85: '-40', cb9: '90', 'd94 db4': '1' });
const user36978 = values({ d0d: '172800000' });
const user39923 = values({ d35: '1', fc42: '13', fc46: '33', fc4a: '180000' });

/**
 * Sorting afterwards lets the id texts be written and joined in any order, as long as a space
 * separates the pieces.
 */
const ordered = (ids: string) => inDeviceOrder(idList(ids));

/**
 * Although the catalogue lists cc2, it is kept out of the id lists of each collar here.
 */
const globalstarIds = without(inDeviceOrder(idsWith(adminGlobalstarConfigs)), 'cc2 d72 d97');
const adminUserIds =
  'c85 cb9 cd4 cd5 cd7-cd9 cdc cef d08 d0d d12 d23 d25 d3e d3f d56-d5b d5d-d5f d61-d64 d66-d6e d73-d77 d94-d96 db4 db5';
const iridiumUserIds =
  'c85 cb9 cc9-ccb cd4 cd5 cd7-cd9 cdc cef d0d d12 d1b d23 d25 d26 fc42 fc46 fc4a d35 d3e d3f d94 d96 db4 db5';

/**
 * The first collar runs 3.7.6, below the 4.1.0 that the gated parameters need, so its factory list
 * omits them. The second gains fc4e, which the Globalstar table lacks, and is sorted again to put
 * it in its place.
 */
export const adminParameters = {
  36976: {
    factoryIds: without(globalstarIds, gated),
    factory: read36976,
    userIds: ordered(`${adminUserIds} d1b d26`),
    user: { ...user36976, d0d: '97200000', d1b: '2' },
  },
  36978: {
    factoryIds: inDeviceOrder([...globalstarIds, 'fc4e']),
    factory: read36978,
    userIds: ordered(`${adminUserIds} cc9-ccb ${gated}`),
    user: user36978,
  },
  39923: {
    factoryIds: inDeviceOrder(without(idsWith(earlierIridiumConfigs), 'cc2 3d06-3d0a cac cad fc9b 6b36 6b37')),
    factory: read39923,
    userIds: ordered(`${iridiumUserIds} fc3a d95 d97`),
    user: { ...user39923, c85: '4', d0d: '97200000', d26: '3' },
  },
} satisfies Record<number, HeldParameters>;

const visibleIds = without(inDeviceOrder(idsWith(globalstarConfigs, (access) => access !== 'NONE')), 'cc2');
/**
 * Excluding READ_LOCAL still lets READ_REMOTE ids through. Those that do not belong are therefore
 * named one by one, while others such as d56 stay in.
 */
const settableIds = without(
  inDeviceOrder(idsWith(globalstarConfigs, (access) => access !== 'NONE' && access !== 'READ_LOCAL')),
  'c87 c92 cc2 cda cdb d22 d24 d39',
);

/**
 * Some counts are restated because the customer catalogue scales them by 512 and the
 * administrator's earlier one does not: cb3 goes from 1944 to 995328 and d09 from 5 to 2560. The
 * rest of the read is spread in whole, and factoryIds limits what is reported.
 */
export const customerParameters = {
  36976: {
    factoryIds: visibleIds,
    factory: {
      ...read36976,
      c84: '830605626',
      c87: '9484,4.1.5',
      c89: '24',
      cb3: '995328',
      d09: '2560',
      d18: '242417664',
      d5c: '47104',
    },
    userIds: settableIds,
    user: { ...user36976, d0d: '90000000' },
  },
  36978: {
    factoryIds: visibleIds,
    factory: { ...read36978, c84: '2', c89: '25' },
    userIds: without(settableIds, 'd1b d26'),
    user: user36978,
  },
  39923: {
    factoryIds: ordered(`${iridiumUserIds} c83 c84 c87-c89 c90-c92 cb3 cb8 cda cdb d18 d22 d24 d27 d36 d37 d39 fc4e`),
    factory: { ...read39923, c84: '830605387', c87: '9564,4.2.6', cb3: '512', d37: '2048', d71: '1536' },
    userIds: ordered(iridiumUserIds),
    user: user39923,
  },
} satisfies Record<number, HeldParameters>;

/**
 * The factory ids are written in reporting order and not sorted: c8e, c8f and c90 come before c89,
 * unlike in birchConfigs. From cb7 on, both use laterBirchIds and so stay in step. The device
 * number fills c80 and c83, which have to agree with the device that the record is for.
 */
export function birchParameters(deviceId: number): HeldParameters {
  return {
    factoryIds: [
      ...idList('c80-c88 c8e c8f c90 c89-c8b c93-ca9 cab-cad cb0 cb2 eea3'),
      ...without(laterBirchIds, 'cc2'),
    ],
    factory: {
      ...defaultsOf(birchConfigs),
      ...values({
        'c80 c83': String(deviceId),
        c81: '7115',
        c82: '1.10.1.4',
        c84: '831998934',
        c86: '6859,1.1.10',
        c87: '9614,3.2.3',
        c88: '3460',
        c89: '25',
        'c8a c8b': 'Release ',
        'c8f cc7 cc8': '8',
        c90: '3640',
        'c93-c99': [2, 249, 0, 0, 233, 249, 249],
        'c9a-ca3 ca5-ca8 d35': '0',
        'ca4 cb9 d3f': '1',
        ca9: '254',
        cab: '799323570,f9ffffff',
        cac: '6597,1.2.4',
        cad: '4c.11.a0.3e.72.09.d5.00',
        cb0: '670580895',
        cb7: '300000',
        cb8: '80',
        cd4: '149000000',
        cd6: '7',
        cda: '142800000',
        cdb: '154200000',
        ceb: '1,10,1500',
        'd27 3d04': '3168',
        d36: '300434060000000',
        d37: '512',
        eea3: undefined,
      }),
    },
    userIds: idList('c85 cb9 cd4 cd5 cd7-cd9 d0d d12 d35 d3f'),
    user: { c85: '-40', d0d: '172800000' },
  };
}
