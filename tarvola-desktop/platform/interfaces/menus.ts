import type { AppWindow } from './windows';

export type EditRole = 'undo' | 'redo' | 'cut' | 'copy' | 'paste';

export type MenuEntry = 'separator' | { role: EditRole } | { label: string; enabled?: boolean; click(): void };

export interface Menus {
  /** Shows a menu at the pointer. Completes when it has closed, after the chosen entry has run. */
  popup(window: AppWindow, entries: MenuEntry[]): Promise<void>;
}
