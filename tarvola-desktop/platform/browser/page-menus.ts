/*
 * Shows a menu by sending the label and state of each entry to the window's page, then acts on the
 * index that comes back. The rows keep the order and number of the entries, so the index finds its
 * entry here, where roles and click handlers stay.
 */
import type { EditRole, MenuEntry, Menus } from '../interfaces/menus';
import type { AppWindow } from '../interfaces/windows';
import type { MenuRow } from '../page/menu';
import { BrowserWindow } from './browser-window';

const roleLabels: Record<EditRole, string> = { undo: 'Undo', redo: 'Redo', cut: 'Cut', copy: 'Copy', paste: 'Paste' };

function toRow(entry: MenuEntry): MenuRow {
  if (entry === 'separator') return entry;
  if ('role' in entry) return { label: roleLabels[entry.role], enabled: true };
  return { label: entry.label, enabled: entry.enabled ?? true };
}

/** Menus that the host script draws over the page. */
export class PageMenus implements Menus {
  async popup(window: AppWindow, entries: MenuEntry[]): Promise<void> {
    if (!(window instanceof BrowserWindow)) return;
    // A page that goes away takes its menu along.
    const index = await window.host.invoke<number | undefined>('menu', entries.map(toRow)).catch(() => undefined);
    // The index 0 is a choice like the others, hence the comparison with undefined.
    const chosen = index === undefined ? undefined : entries[index];
    if (!chosen || chosen === 'separator') return;
    if ('role' in chosen) window.edit(chosen.role);
    else chosen.click();
  }
}
