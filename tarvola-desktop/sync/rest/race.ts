import { ErrorEnum } from '#common/error.enum';
import type { EndReason } from './ending';

type Loss = typeof ErrorEnum.ABORT | EndReason;

/** What a transfer knows of the race that it runs in. */
export interface Race {
  /** Fires when the transfer has lost and should stop. */
  signal: AbortSignal;
  /** Starts the time limit, or starts it anew. Until then there is none. */
  keepAlive(): void;
}

/** The first of: the transfer's result, "abort" after the time limit, the reason of the signal that ends it. */
export async function race<Result>(
  transfer: (race: Race) => Promise<Result>,
  ending: AbortSignal,
  timeLimit?: number,
): Promise<Result | Loss> {
  const controller = new AbortController();
  const loss = Promise.withResolvers<Loss>();
  const lose = (reason: Loss) => {
    loss.resolve(reason);
    controller.abort();
  };
  const onEnd = () => lose(ending.reason);
  let timer: NodeJS.Timeout | undefined;
  const keepAlive = () => {
    if (timer) timer.refresh();
    else if (timeLimit !== undefined && !controller.signal.aborted)
      timer = setTimeout(lose, timeLimit, ErrorEnum.ABORT);
  };
  ending.addEventListener('abort', onEnd);
  if (ending.aborted) onEnd();
  try {
    return await Promise.race([loss.promise, transfer({ signal: controller.signal, keepAlive })]);
  } finally {
    clearTimeout(timer);
    ending.removeEventListener('abort', onEnd);
  }
}
