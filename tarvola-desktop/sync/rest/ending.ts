import type { ErrorEnum } from '#common/error.enum';

/** Why a request ended before it had an answer or reached its time limit. */
export type EndReason = typeof ErrorEnum.CANCEL | typeof ErrorEnum.LOGGED_OUT | typeof ErrorEnum.OFFLINE_CANCEL;

/** Ends what took the signal before, and nothing that begins afterwards. */
export class Ending {
  private controller = new AbortController();

  constructor(private readonly reason: EndReason) {}

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  fire(): void {
    const { controller } = this;
    this.controller = new AbortController();
    controller.abort(this.reason);
  }
}
