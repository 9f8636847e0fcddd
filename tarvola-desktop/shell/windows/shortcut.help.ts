import { clamp } from '#common/clamp';
import type { AppWindow, KeyPress } from '#desktop/platform/interfaces/windows';
import { Lib } from '#desktop/support/lib';

function zoom(window: AppWindow, step: number): void {
  // Rounded, so that steps in and out lead back to exactly 1.
  const factor = Math.round((window.zoomFactor + step) * 10) / 10;
  window.setZoomFactor(clamp(factor, 0.5, 3));
}

const shortcuts: { modifier?: 'control' | 'alt'; keys: string[]; run(window: AppWindow): void }[] = [
  { modifier: 'control', keys: ['+', '='], run: (window) => zoom(window, 0.1) },
  { modifier: 'control', keys: ['-'], run: (window) => zoom(window, -0.1) },
  { modifier: 'control', keys: ['0'], run: (window) => window.setZoomFactor(1) },
  { modifier: 'alt', keys: ['ArrowLeft'], run: (window) => window.go(-1) },
  { modifier: 'alt', keys: ['ArrowRight'], run: (window) => window.go(1) },
  { keys: ['F5'], run: () => Lib.provider.send('app', 'onReload') },
];

const find = (press: KeyPress) =>
  shortcuts.find(({ modifier, keys }) => keys.includes(press.key) && (!modifier || press[modifier]));

export class ShortcutHelp {
  static tarvolaShortcuts(window: AppWindow): void {
    window.events.on('zoom', (direction) => zoom(window, direction === 'in' ? 0.1 : -0.1));
    window.events.on('key', (press) => find(press)?.run(window));
  }
}
