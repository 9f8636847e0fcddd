import { ErrorEnum } from '#common/error.enum';

type Loss = typeof ErrorEnum.ABORT | typeof ErrorEnum.CANCEL;

/** What a transfer knows of the race that it runs in. */
export interface Race {
  /** Fires when the transfer has lost and should stop. */
  signal: AbortSignal;
  /** Starts the time limit anew. */
  keepAlive(): void;
}

/** The first of: the transfer's result, "abort" after the time limit, "cancel" when the signal fires. */
export async function race<Result>(
  transfer: (race: Race) => Promise<Result>,
  timeLimit?: number,
  cancelSignal?: AbortSignal,
): Promise<Result | Loss> {
  const controller = new AbortController();
  const loss = Promise.withResolvers<Loss>();
  const lose = (reason: Loss) => {
    loss.resolve(reason);
    controller.abort();
  };
  const onCancel = () => lose(ErrorEnum.CANCEL);
  const timer = timeLimit === undefined ? undefined : setTimeout(lose, timeLimit, ErrorEnum.ABORT);
  cancelSignal?.addEventListener('abort', onCancel);
  try {
    return await Promise.race([
      loss.promise,
      transfer({ signal: controller.signal, keepAlive: () => timer?.refresh() }),
    ]);
  } finally {
    clearTimeout(timer);
    cancelSignal?.removeEventListener('abort', onCancel);
  }
}
