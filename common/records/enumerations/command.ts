/*
 * Names the texts for a command to a device: how far it has come, what the device answered and
 * which kind of drop-off release it is.
 */
import type { ValueOf } from './value-of';

/**
 * Five of the states are failures, and their texts all begin with 'FAILED_'; CANCELED is not among
 * them. The declaration order is no order of progress.
 */
export const CommandState = {
  Created: 'CREATED',
  SentToServer: 'SENT_TO_SERVER',
  SentToDevice: 'SENT_TO_DEVICE',
  FailedSendingToServer: 'FAILED_SENDING_TO_SERVER',
  FailedSendingToDevice: 'FAILED_SENDING_TO_DEVICE',
  FailedOnDevice: 'FAILED_ON_DEVICE',
  FailedUnspecified: 'FAILED_UNSPECIFIED',
  Acknowledged: 'ACKNOWLEDGED',
  Canceled: 'CANCELED',
  FailedExpired: 'FAILED_EXPIRED',
} as const;
export type CommandState = ValueOf<typeof CommandState>;

export const DeviceResponse = {
  Ok: 'OK',
  ZqwInvalidParameter: 'ZQW_INVALID_PARAMETER',
  CrcError: 'CRC_ERROR',
  SubpaketInvalid: 'SUBPAKET_INVALID',
  SubpaketNotSupported: 'SUBPAKET_NOT_SUPPORTED',
} as const;
export type DeviceResponse = ValueOf<typeof DeviceResponse>;

/**
 * The first text is the beginning of the second, so only a comparison of the whole text tells the
 * two apart.
 */
export const DeviceCommandType = {
  DropOffRelease: 'DROP_OFF_RELEASE',
  DropOffReleaseLong: 'DROP_OFF_RELEASE_LONG',
} as const;
export type DeviceCommandType = ValueOf<typeof DeviceCommandType>;
