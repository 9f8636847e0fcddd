/*
 * Turns the parameter sections into the records of the catalogue and offers lookups on them. Each
 * row yields two records: toParameter describes the parameter itself, and toConfig describes its
 * limits, access and factory value for a device type. Both derive the parameter id through
 * catalogueId, which is what ties them together. The arrays and the lookup map are built once at
 * load, in an order that matters, since subsystems and the map read the finished parameters.
 */
import type {
  ParameterCategoryDto,
  ParameterConfigDto,
  ParameterDataEntry,
  ParameterDto,
  SubsystemDto,
} from '#common/records/catalogue/parameter';
import { catalogueId, type ParameterRow, type ParameterSection } from './parameter-row';
import { radioSections } from './radio-parameters';
import { sensorSections } from './sensor-parameters';
import { systemSections } from './system-parameters';

const sections = [...systemSections, ...radioSections, ...sensorSections];

/** By identifier: the name, and the end of the id. */
const subsystemRows: Record<number, [string, string]> = {
  1: ['System', '82'],
  2: ['GPS', '84'],
  3: ['UHF', '86'],
  4: ['Beacon', '87'],
  5: ['Globalstar', '89'],
  6: ['Activity', '8b'],
  7: ['Iridium', '8d'],
  8: ['ID Tag', '8f'],
  10: ['External Sensors', '94'],
  11: ['Virtual Fence', '96'],
  12: ['GSM', '98'],
  13: ['Vaginal Implant', '99'],
  14: ['Camera', '9a'],
  15: ['Data Logger', '9c'],
  16: ['Drop-Off', '9e'],
  17: ['Dosimeter', 'a0'],
  18: ['Bluetooth', 'a2'],
  19: ['IoT', 'a4'],
  20: ['Magnetometer', 'a6'],
  21: ['Camera Module', 'a8'],
};

/**
 * An identifier without an entry in subsystemRows throws here, so a new subsystem needs its row
 * there before a section can use it.
 */
const subsystemId = (identifier: number) => `62a0520755bd015a12b36f${subsystemRows[identifier][1]}`;

/** In the order in which they are shown, each with the end of its id. */
const categoryIds: Record<string, string> = {
  System: 'b7',
  GPS: 'b9',
  Beacon: 'ba',
  Communication: 'bb',
  Sensors: 'b8',
  'External Sensors': 'bc',
  Camera: 'bd',
  'Drop-Off': 'be',
};

/**
 * The name must be a key of categoryIds. Another name raises no error but produces an id that ends
 * in "undefined".
 */
const categoryId = (name: string) => `65a68bc174378b0b6f75ef${categoryIds[name]}`;

/**
 * The coding is spread last, so a row can override the values derived from its access. Device Time
 * is READ_LOCAL but sets write to true: it becomes writable, yet stays RUNTIME and is not offered
 * as a user parameter. The minimum firmware version is taken out first because it belongs to the
 * config.
 */
function toParameter(section: ParameterSection, row: ParameterRow, order: number): ParameterDto {
  const [id, identifier, name, { minFirmwareVersion, ...coding }, access] = row;
  const isWritable = access.startsWith('WRITE');
  return {
    id: catalogueId(id),
    identifier,
    name,
    description: name,
    subsystemId: subsystemId(section.subsystem),
    subsystemIdentifier: section.subsystem,
    categoryId: categoryId(section.category),
    subcategory: section.subcategory,
    orderInSubcategory: order,
    parameterType: isWritable ? 'CONFIGURATION' : 'RUNTIME',
    write: isWritable,
    isAvailableAsUserParameter: isWritable,
    obsolete: false,
    advanced: access === 'NONE',
    ...coding,
  };
}

function toConfig([id, , , coding, userAccess, defaultValue]: ParameterRow): ParameterConfigDto {
  const { validValueRange: range, factor = 1, minFirmwareVersion } = coding;
  // The time zone coding carries no offset of its own, so it is supplied here: raw limits 80 and
  // 184 are displayed as -48 and 56.
  const offset = coding.value === 'TIME_ZONE' ? -128 : (coding.offset ?? 0);
  // The offset is added before the factor is applied. A missing limit stays undefined, while a
  // limit of 0 is kept.
  const shown = (raw?: number) => (raw === undefined ? undefined : String((raw + offset) * factor));
  return {
    parameterId: catalogueId(id),
    userAccess,
    defaultValue,
    minFirmwareVersion,
    parsedMin: shown(range?.min),
    parsedMax: shown(range?.max),
    parsedList: range?.list?.map(String),
  };
}

/**
 * The numbering runs on through all sections instead of restarting, so it rises within each
 * subcategory but need not begin at 1.
 */
export const parameters: ParameterDto[] = sections
  .flatMap((section) => section.rows.map((row) => ({ section, row })))
  .map(({ section, row }, index) => toParameter(section, row, index + 1));

/**
 * Integer keys are walked in ascending order, so the subsystems come out sorted by identifier.
 */
export const subsystems: SubsystemDto[] = Object.entries(subsystemRows).map(([key, [name]]) => {
  const id = subsystemId(Number(key));
  const parameterIds = parameters.filter((parameter) => parameter.subsystemId === id).map((parameter) => parameter.id);
  return { id, name, identifier: Number(key), parameterIds };
});

/**
 * The order follows categoryIds. The set drops repeated subcategories and keeps the place of the
 * first, so the many Memory sections give System a single Memory entry.
 */
export const parameterCategories: ParameterCategoryDto[] = Object.keys(categoryIds).map((name, index) => ({
  id: categoryId(name),
  name,
  order: index + 1,
  subcategories: [
    ...new Set(sections.filter(({ category }) => category === name).map(({ subcategory }) => subcategory)),
  ],
}));

/** The parameters of a device type that is built from these subsystems. */
export function parameterConfigs(subsystemIdentifiers: number[]): ParameterConfigDto[] {
  // The result keeps the order of the catalogue, whatever the order of the argument, and an
  // identifier passed twice does not repeat its parameters.
  return sections
    .filter(({ subsystem }) => subsystemIdentifiers.includes(subsystem))
    .flatMap(({ rows }) => rows.map(toConfig));
}

/**
 * Parameter identifiers repeat between subsystems, so the key needs both numbers: 3:1 is the UHF
 * Transmit Frequency and 4:1 the Beacon Frequency.
 */
const byIdentifiers = new Map(parameters.map((entry) => [`${entry.subsystemIdentifier}:${entry.identifier}`, entry]));

/**
 * Throws on an unknown pair, so a mistyped key shows up at once instead of as a missing value.
 */
export function parameterOf(subsystem: number, identifier: number): ParameterDto {
  const parameter = byIdentifiers.get(`${subsystem}:${identifier}`);
  if (!parameter) throw new Error(`The catalogue has no parameter ${subsystem}:${identifier}.`);
  return parameter;
}

/** The value in force: the user's, else the factory's. */
export function parameterValue(
  entries: ParameterDataEntry[] = [],
  subsystem: number,
  identifier: number,
): string | undefined {
  const { id } = parameterOf(subsystem, identifier);
  // Entries whose data is null or undefined do not count, so an empty user entry lets the factory
  // value through. An empty string does count.
  const values = entries.filter(({ parameterId, data }) => parameterId === id && data != null);
  // With several entries of the same kind the first one wins, and with none left the result is
  // undefined.
  return (values.find(({ isUserData }) => isUserData) ?? values.at(0))?.data;
}
