import type { ProgressWindowEvent } from '#common/records/desktop';
import { Lib } from '../lib';
import type { ProgressConfig, ProgressView } from './progress-config';

/** In the phone shell the page draws the progress itself, from these notifications. */
export class ProgressWindowMobileService implements ProgressView {
  constructor(
    { title, text, indeterminate = false }: ProgressConfig,
    private readonly onClose: () => void,
  ) {
    this.send({ type: indeterminate ? 'createIndeterminate' : 'create', title, text, indeterminate });
  }

  progress(value: number, text?: string): void {
    this.send({ type: 'progress', value, text });
  }

  text(value: string): void {
    this.send({ type: 'text', value });
  }

  complete(): void {
    this.send({ type: 'completed' });
  }

  focus(): void {
    // The phone has one page, and the progress lies over it.
  }

  close(): void {
    this.send({ type: 'close' });
    this.onClose();
  }

  private send(step: ProgressWindowEvent): void {
    Lib.provider.send('app', 'onProgressWindow', step);
  }
}
