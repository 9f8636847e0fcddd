import type { MenuEntry } from '#desktop/platform/interfaces/menus';
import type { AppWindow } from '#desktop/platform/interfaces/windows';
import { Platform } from '#desktop/platform/platform';
import { CatchUtil } from '#desktop/support/catch.util';

const editEntries: MenuEntry[] = [
  'separator',
  { role: 'undo' },
  { role: 'redo' },
  'separator',
  { role: 'cut' },
  { role: 'copy' },
  { role: 'paste' },
];

export class ContextMenuHelp {
  /** Answers the window's right clicks with the history and editing entries. */
  static do(window: AppWindow): void {
    const show = async () =>
      Platform.menus.popup(window, [
        { label: 'Go Back', enabled: await window.canGo(-1), click: () => window.go(-1) },
        { label: 'Go Forward', enabled: await window.canGo(1), click: () => window.go(1) },
        ...editEntries,
      ]);
    window.events.on('context-menu', () => show().catch(CatchUtil.log('contextMenu')));
  }

  /** Answers the chosen label, or nothing when the menu was dismissed. */
  static async open(labels: string[], window: AppWindow | undefined): Promise<string | undefined> {
    let chosen: string | undefined;
    const entries = labels.map((label) => ({ label, click: () => (chosen = label) }));
    if (window) await Platform.menus.popup(window, entries);
    return chosen;
  }
}
