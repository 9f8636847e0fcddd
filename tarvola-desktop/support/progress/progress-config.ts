import type { AppWindow } from '#desktop/platform/interfaces/windows';

export interface ProgressConfig {
  title: string;
  text: string;
  /** An endless bar in place of a percentage. */
  indeterminate?: boolean;
  parent?: AppWindow;
  modal?: boolean;
  /** The window closed before completion. */
  onCancel?(): unknown;
  /** The window closed, complete or not; runs after `onCancel`. */
  onClose?(): unknown;
  onLoad?(): unknown;
}

/** Where the progress of one operation is shown. */
export interface ProgressView {
  progress(percent: number, text?: string): void;
  text(text: string): void;
  complete(): void;
  focus(): void;
  /** Calls the view's close listener before it returns, as closing by the user does. */
  close(): void;
}
