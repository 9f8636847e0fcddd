/*
 * Names the texts for building and shipping devices: manufacturing status, drop-off, antenna,
 * belt, data files and carrier. The spelling changes from one enumeration to the next, from
 * 'ReadyForTest' through 'VHF_AND_UHF' to 'drop-shaped', so a value should be taken from its
 * object and not be formed from its key.
 */
import type { ValueOf } from './value-of';

export const ManufacturingStatus = {
  New: 'New',
  Assigned: 'Assigned',
  ReadyForTest: 'ReadyForTest',
  Testing: 'Testing',
  ManufacturingCompleted: 'ManufacturingCompleted',
  Packed: 'Packed',
  Shipped: 'Shipped',
  Canceled: 'Canceled',
  ManufacturingFailed: 'ManufacturingFailed',
} as const;
export type ManufacturingStatus = ValueOf<typeof ManufacturingStatus>;

export const BatchDropOffType = {
  Internal: 'INTERNAL',
  External: 'EXTERNAL',
  Both: 'BOTH',
} as const;
export type BatchDropOffType = ValueOf<typeof BatchDropOffType>;

/**
 * Both antennas together are a value of their own: whoever asks whether a device has VHF has to
 * accept Vhf and VhfAndUhf.
 */
export const Antenna = {
  Vhf: 'VHF',
  Uhf: 'UHF',
  VhfAndUhf: 'VHF_AND_UHF',
} as const;
export type Antenna = ValueOf<typeof Antenna>;

/**
 * The mixed pair exists in one order only, 'ST_SF'; there is no 'SF_ST'.
 */
export const BeltThickness = {
  StSt: 'ST_ST',
  SfSf: 'SF_SF',
  StSf: 'ST_SF',
  SolarBelt: 'SOLAR_BELT',
  StStStSt: 'ST_ST_ST_ST',
  ElasticBand: 'ELASTIC_BAND',
} as const;
export type BeltThickness = ValueOf<typeof BeltThickness>;

export const BeltEdge = {
  Rounded: 'rounded',
  Smooth: 'smooth',
} as const;
export type BeltEdge = ValueOf<typeof BeltEdge>;

export const BeltShape = {
  Oval: 'oval',
  Round: 'round',
  OvalRound: 'oval-round',
  DropShaped: 'drop-shaped',
} as const;
export type BeltShape = ValueOf<typeof BeltShape>;

/**
 * The texts contain spaces, which matter in a comparison: 'type 1' is a value, 'type1' is not.
 */
export const ElasticBeltType = {
  Type1: 'type 1',
  Type2: 'type 2',
  ElasticMooseCollar: 'elastic moose collar',
} as const;
export type ElasticBeltType = ValueOf<typeof ElasticBeltType>;

export const GrowingBeltType = {
  G1: 'G-1',
} as const;
/**
 * With a single member, the union is just the literal 'G-1'. A second member in the object would
 * widen it.
 */
export type GrowingBeltType = ValueOf<typeof GrowingBeltType>;

/**
 * 'ADF' is the beginning of 'ADF3', so file types need a comparison of the whole text. Collars,
 * traps, drop-offs and external drop-offs each have their own config and info types.
 */
export const DataFileType = {
  Gps: 'GPS',
  Mor: 'MOR',
  Adf: 'ADF',
  Adf3: 'ADF3',
  Csq: 'CSQ',
  ConfigCollar: 'CONFIG_COLLAR',
  InfoCollar: 'INFO_COLLAR',
  Report: 'REPORT',
  Prx: 'PRX',
  Sep: 'SEP',
  Vit: 'VIT',
  Mit: 'MIT',
  ConfigDropOff: 'CONFIG_DROP_OFF',
  InfoDropOff: 'INFO_DROP_OFF',
  DropOffKey: 'DROP_OFF_KEY',
  ConfigExternalDropOff: 'CONFIG_EXTERNAL_DROP_OFF',
  InfoExternalDropOff: 'INFO_EXTERNAL_DROP_OFF',
  Debug: 'DEBUG',
  ConfigTrap: 'CONFIG_TRAP',
  LogTrap: 'LOG_TRAP',
  InfoTrap: 'INFO_TRAP',
  AccBin: 'ACC_BIN',
  MagBin: 'MAG_BIN',
} as const;
export type DataFileType = ValueOf<typeof DataFileType>;

export const ShippingOption = {
  Dhl: 'DHL',
  Ups: 'UPS',
  FedEx: 'FED_EX',
  Tnt: 'TNT',
  KuehneNagel: 'KUEHNE_NAGEL',
  DbSchenker: 'DB_SCHENKER',
  CollectedByCustomer: 'COLLECTED_BY_CUSTOMER',
  Other: 'OTHER',
} as const;
export type ShippingOption = ValueOf<typeof ShippingOption>;
