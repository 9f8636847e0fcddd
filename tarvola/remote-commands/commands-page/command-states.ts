import type { CommandState } from '#common/records/enumerations/command';
import type { OriginCode } from '#common/records/enumerations/event';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { Translator } from '#web/shared/format/translator';

/** The words of the status filter, and the states that each stands for. */
export const statesByStatus: Record<string, readonly CommandState[]> = {
  Pending: ['CREATED', 'SENT_TO_DEVICE', 'SENT_TO_SERVER'],
  Failed: [
    'FAILED_EXPIRED',
    'FAILED_UNSPECIFIED',
    'FAILED_SENDING_TO_DEVICE',
    'FAILED_SENDING_TO_SERVER',
    'FAILED_ON_DEVICE',
  ],
  Acknowledged: ['ACKNOWLEDGED'],
  Canceled: ['CANCELED'],
};

const maxSendAttempts: Partial<Record<OriginCode, number>> = { IRIDIUM: 2, GSM_SMS: 5 };

/** The cloud will try to send the command again, unless it is told not to. */
export function isStillRetried({ commandState, originCode, remoteSendAttempts }: CustomerCommandDto): boolean {
  const limit = (originCode && maxSendAttempts[originCode]) ?? 0;
  return statesByStatus['Pending'].includes(commandState) && (remoteSendAttempts ?? 0) < limit;
}

/** Commands that the user -1 created have no creation time worth showing. */
export function creationText({ createdBy, insertTs }: CustomerCommandDto): string {
  return createdBy === -1 ? '' : Translator.utcDate(insertTs);
}
