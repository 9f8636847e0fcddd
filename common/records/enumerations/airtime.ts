/*
 * Names the texts that describe a device's communication: network, network status, data plan and
 * provider. Each object supplies the values at run time, and the type of the same name is the
 * union of them. `as const` keeps the literals; without it, each union would widen to string and
 * accept any text.
 */
import type { ValueOf } from './value-of';

/** The communication type as records carry it. */
export const ComType = {
  Iridium: 'IRIDIUM',
  Globalstar: 'GLOBALSTAR',
  NbIot: 'NB_IOT',
  NoCommunication: 'NO_COMMUNICATION',
  Gsm: 'GSM',
} as const;
export type ComType = ValueOf<typeof ComType>;

/** The satellite and cellular networks by their everyday names. */
export const ComTypeGeneric = {
  IRIDIUM: 'Iridium',
  GLOBALSTAR: 'Globalstar',
  GSM: 'GSM',
  IoT: 'IoT',
} as const;
/**
 * GSM is the only text shared with ComType. 'IRIDIUM' is a value there but a key here, and
 * 'NB_IOT' is no key here, so it needs a mapping to 'IoT'.
 */
export type ComTypeGeneric = ValueOf<typeof ComTypeGeneric>;

export const NetworkStatus = {
  Activating: 'ACTIVATING',
  Activated: 'ACTIVATED',
  Deactivating: 'DEACTIVATING',
  Deactivated: 'DEACTIVATED',
  Suspending: 'SUSPENDING',
  Resuming: 'RESUMING',
  Changing: 'CHANGING',
  Invalid: 'INVALID',
  Changed: 'CHANGED',
} as const;
export type NetworkStatus = ValueOf<typeof NetworkStatus>;

export const DataPlan = {
  Unlimited: 'UNLIMITED',
  ThreeKbyte: 'THREE_KBYTE',
  BrackwellSpecial: 'BRACKWELL_SPECIAL',
  PooledThreeKbyte: 'POOLED_THREE_KBYTE',
  PooledTwelveKbyte: 'POOLED_TWELVE_KBYTE',
  Test25Kbyte: 'TEST_2_5_KBYTE',
  Test4Kbyte: 'TEST_4_KBYTE',
} as const;
export type DataPlan = ValueOf<typeof DataPlan>;

/**
 * Globalstar has the same text as ComType.Globalstar, so the compiler does not notice when one is
 * passed for the other.
 */
export const ComProvider = {
  GroundControl: 'GROUND_CONTROL',
  MetOcean: 'MET_OCEAN',
  Globalstar: 'GLOBALSTAR',
  Orbcomm: 'ORBCOMM',
  IridiumJapan: 'IRIDIUM_JAPAN',
} as const;
export type ComProvider = ValueOf<typeof ComProvider>;
