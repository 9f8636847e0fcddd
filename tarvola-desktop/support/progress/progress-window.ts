/*
 * Shows one operation in a desktop window and mirrors its percentage on the parent. Each report is
 * stored in `shown` and also sent to the page; once the page has loaded, `load` sends the stored
 * values again in the order the page needs. The close event is the single way out, whether the
 * user or `close` causes it.
 */
import type { AppWindow } from '#desktop/platform/interfaces/windows';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '../catch.util';
import type { ProgressConfig, ProgressView } from './progress-config';

const width = 500;

/**
 * An indeterminate window starts 20 lower. For example, 71 characters give 120 + 20 = 140 there
 * and 160 with a percentage.
 */
function heightFor(text: string, indeterminate = false): number {
  const extra = text.length > 140 ? 40 : text.length > 70 ? 20 : 0;
  return (indeterminate ? 120 : 140) + extra;
}

/** The window itself. It keeps the latest values, so that nothing reported while its page loads is lost. */
export class ProgressWindow implements ProgressView {
  private readonly window: AppWindow;
  private readonly shown: { text: string; percent?: number; isComplete?: boolean };
  private height: number;

  constructor(
    private readonly config: ProgressConfig,
    onClose: () => void,
  ) {
    const { title, text, indeterminate, parent, modal } = config;
    this.shown = { text };
    this.height = heightFor(text, indeterminate);
    this.window = Platform.windows.create({
      name: title,
      bounds: { width, height: this.height },
      parent,
      modal: modal && process.platform !== 'darwin',
      pageMessages: true,
    });
    this.window.events.once('close', () => {
      parent?.setProgress(-1);
      onClose();
    });
    // Closing the window during the load can make it fail, so a failure counts only while the
    // window still exists.
    this.load().catch((failure: unknown) => this.window.isDestroyed || CatchUtil.log('progressWindow')(failure));
  }

  progress(percent: number, text?: string): void {
    this.shown.percent = percent;
    this.window.messages.send('progress', percent);
    if (text) this.text(text);
    // The parent takes a fraction: 61 becomes 0.61, and values above 100 stay at 1.
    this.config.parent?.setProgress(Math.min(percent, 100) / 100);
  }

  text(text: string): void {
    this.shown.text = text;
    this.window.messages.send('text', text);
    const height = heightFor(text, this.config.indeterminate);
    if (height === this.height) return;
    this.height = height;
    this.window.setSize({ width, height });
  }

  complete(): void {
    this.shown.isComplete = true;
    this.window.messages.send('completed');
  }

  focus(): void {
    this.window.focus();
  }

  close(): void {
    this.window.close();
  }

  private async load(): Promise<void> {
    await this.window.load(Platform.pages.addressOf('progress/index.html'));
    const { title, indeterminate, parent, onLoad } = this.config;
    const { messages } = this.window;
    messages.send('title', title);
    messages.send('text', this.shown.text);
    messages.send(indeterminate ? 'createIndeterminate' : 'create');
    // Checked against undefined, so a stored 0 is sent too.
    if (this.shown.percent !== undefined) messages.send('progress', this.shown.percent);
    if (this.shown.isComplete) messages.send('completed');
    if (indeterminate) parent?.setProgress(2);
    // Awaited here, so a failing `onLoad` is logged like a failed load.
    await onLoad?.();
  }
}
