import { lastValueFrom, type Observable } from 'rxjs';
import type { AnyEventDto } from '#common/records/events/any-event';
import { failureMessage } from '#web/core/requests/failure-message';
import { memberOf } from '#web/shared/objects/member-of';
import type { EventsByCollar } from './import-rows';

const UPLOAD_BATCH_SIZE = 1000;
const UPLOAD_PARALLEL_REQUESTS = 4;

/** The milliseconds after which the cloud has usually stored what its collector accepted. */
export const cloudStoringTime = 1500;

export interface UploadOutcome {
  /** The events of the batches that failed or were skipped. */
  remaining: EventsByCollar;
  /** The first failure of each collar. */
  failures: ReadonlyMap<number, string>;
}

/** After a failure the collar's other batches are not started; the other collars go on. */
export async function uploadInBatches(
  events: EventsByCollar,
  upload: (batch: AnyEventDto[]) => Observable<unknown>,
  onUploaded: (count: number) => void,
): Promise<UploadOutcome> {
  const batches = [...events].flatMap(([collarId, all]) =>
    Array.from({ length: Math.ceil(all.length / UPLOAD_BATCH_SIZE) }, (_, index) => ({
      collarId,
      events: all.slice(index * UPLOAD_BATCH_SIZE, (index + 1) * UPLOAD_BATCH_SIZE),
    })),
  );
  const pending = new Set(batches);
  const failures = new Map<number, string>();

  const queue = batches.values();
  const work = async () => {
    for (const batch of queue) {
      if (failures.has(batch.collarId)) continue;
      try {
        await lastValueFrom(upload(batch.events), { defaultValue: undefined });
        pending.delete(batch);
        onUploaded(batch.events.length);
      } catch (failure) {
        if (!failures.has(batch.collarId)) failures.set(batch.collarId, extractUploadErrorMessage(failure));
      }
    }
  };
  await Promise.all(Array.from({ length: UPLOAD_PARALLEL_REQUESTS }, work));

  const left = [...pending].flatMap((batch) => batch.events);
  return { remaining: Map.groupBy(left, ({ idDevice }) => idDevice), failures };
}

function extractUploadErrorMessage(failure: unknown): string {
  const body = memberOf(failure, 'error');
  if (typeof body === 'string' && body) {
    try {
      const message = memberOf(JSON.parse(body), 'message');
      if (typeof message === 'string' && message) return message;
    } catch {
      return body;
    }
  }
  return failureMessage(failure) || 'Upload failed.';
}
