/*
 * Turns the counters among a collar's factory values into the list of data that can be read from
 * it. countedData makes an entry with its parameter description for each requested type and adds
 * the total of the logs. alderData requests the types of an Alder collar, appends mortality events
 * without an amount, and notes on each entry when it was last read and how long that took.
 */
import type { AvailableDataEntry } from '#common/records/devices/device-data';
import { catalogueId } from './parameters/parameter-ids';
import type { Values } from './parameters/parameter-values';

type DataType = AvailableDataEntry['type'];
export type LatestReads = Partial<Record<DataType, [latestRead: string, latestReadDuration: number]>>;

/**
 * The id serves twice: as the key of the count among the factory values and, through catalogueId,
 * as the id of the parameter.
 */
type CounterRow = [
  id: string,
  identifier: number,
  name: string,
  counts: string,
  factor: number,
  order: number,
  subsystem: number,
];

/**
 * With satisfies the rows are checked as tuples while the exact keys are kept, so CountedType
 * admits only types that have a row here.
 */
const counters = {
  ACCELERATION: ['d18', 21, 'Acceleration', 'Acceleration Data Count', 32_768, 8, 6],
  POSITION: ['cb8', 3, 'GPS', 'GPS Data Count', 1, 6, 2],
  ACTIVITY: ['d27', 40, 'Activity', 'Activity Data Count', 264, 7, 6],
  PROXIMITY: ['d5c', 10, 'Proximity', 'Proximity Data Count', 512, 11, 10],
  MORTALITY_IMPLANT: ['d6f', 30, 'MIT Receiver', 'Mortality Implant Receiver Data Count', 512, 14, 10],
  VAGINAL_IMPLANT: ['d70', 31, 'VIT Receiver', 'Vaginal Implant Receiver Data Count', 512, 13, 10],
  SEPARATION: ['d71', 32, 'Separation Receiver', 'Separation Receiver Data Count', 512, 12, 10],
  DOSIMETER: ['dca', 2, 'Data Count', 'Dosimeter data count', 512, 2, 17],
  GLOBALSTAR_CSQ: ['d09', 7, 'Globalstar CSQ', 'Globalstar CSQ Data Count', 512, 10, 5],
  IRIDIUM_CSQ: ['d37', 3, 'Iridium CSQ', 'Iridium CSQ Data Count', 512, 10, 7],
  DEBUG_LOGS: ['cb3', 53, 'Debug Log', 'Debug log data sector count', 512, 15, 1],
} satisfies Partial<Record<DataType, CounterRow>>;

type CountedType = keyof typeof counters;

/**
 * Each subsystem number used in the counters needs an ending here. The index type would not report
 * a missing one, and the id would then end in "undefined".
 */
const subsystemIdEnds: Record<number, string> = {
  1: 'f82',
  2: 'f84',
  5: 'f89',
  6: 'f8b',
  7: 'f8d',
  10: 'f94',
  17: 'fa0',
};
const logTypes: CountedType[] = ['GLOBALSTAR_CSQ', 'IRIDIUM_CSQ', 'DEBUG_LOGS'];

/** The entries of these types as the factory values count them, and the collar logs as the sum of the logs among them. */
export function countedData(types: readonly CountedType[], factory: Values): AvailableDataEntry[] {
  // A counter that the factory values lack counts as 0, so its entry still appears, with 0 bytes
  // or fixes.
  const countOf = (type: CountedType) => Number(factory[counters[type][0]] ?? 0);
  // Sums the raw counts before units are chosen, so the total can differ slightly from the sum of
  // the rounded amounts shown.
  const logBytes = types.filter((type) => logTypes.includes(type)).reduce((sum, type) => sum + countOf(type), 0);
  return [
    ...types.map((type) => ({ parameter: parameterOf(type), ...entryOf(type, countOf(type)) })),
    entryOf('COLLAR_LOGS', logBytes),
  ];
}

export function alderData(
  signalLog: 'GLOBALSTAR_CSQ' | 'IRIDIUM_CSQ',
  factory: Values,
  reads: LatestReads,
): AvailableDataEntry[] {
  const sensors: CountedType[] = ['PROXIMITY', 'MORTALITY_IMPLANT', 'VAGINAL_IMPLANT', 'SEPARATION', 'DOSIMETER'];
  const entries: AvailableDataEntry[] = [
    ...countedData(['ACCELERATION', 'POSITION', 'ACTIVITY', ...sensors, signalLog, 'DEBUG_LOGS'], factory),
    { unit: 'events', amount: null, type: 'MORTALITY' },
  ];
  // Matching goes by type over the finished list, so the collar logs and mortality, which have no
  // counter, can get their last read too.
  return entries.map((entry) => {
    const read = reads[entry.type];
    return read ? { ...entry, latestRead: read[0], latestReadDuration: read[1] } : entry;
  });
}

/** Positions are counted in fixes, everything else in bytes. */
function entryOf(type: DataType, count: number): AvailableDataEntry {
  // Amounts are whole numbers in the chosen unit: 2,400,000 bytes become 2 MB. Both limits are
  // exclusive, so 1000 stays in bytes and 1,000,000 is shown as 1000 kB.
  const inUnit = (unit: string, size = 1) => ({ unit, type, amount: Math.round(count / size) });
  if (type === 'POSITION') return inUnit('fixes');
  if (count > 1e6) return inUnit('MB', 1e6);
  return count > 1000 ? inUnit('kB', 1000) : inUnit('byte');
}

function parameterOf(type: CountedType): AvailableDataEntry['parameter'] {
  const [id, identifier, name, description, factor, orderInSubcategory, subsystemIdentifier] = counters[type];
  const isDosimeter = type === 'DOSIMETER';
  return {
    identifier,
    name,
    length: 4,
    write: false,
    parameterType: 'RUNTIME',
    unit: type === 'POSITION' ? 'fixes' : 'byte',
    factor,
    description,
    value: 'UNSIGNED_INT',
    subcategory: isDosimeter ? 'Dosimeter' : 'Memory',
    orderInSubcategory,
    isAvailableAsUserParameter: false,
    subsystemId: `62a0520755bd015a12b36${subsystemIdEnds[subsystemIdentifier]}`,
    subsystemIdentifier,
    categoryId: isDosimeter ? '65a68bc174378b0b6f75efb8' : '65a68bc174378b0b6f75efb7',
    obsolete: false,
    advanced: isDosimeter,
    id: catalogueId(id),
  };
}
