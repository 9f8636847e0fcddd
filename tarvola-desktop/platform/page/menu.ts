/*
 * Draws a context menu inside the page at the last pointer position and answers which row was
 * chosen. `trackPointer` has to run beforehand, since `showMenu` gets no position. One menu is
 * open at a time: showing another first dismisses the previous one, whose promise then resolves to
 * undefined.
 */
import { addOverlay } from './overlay';

export type MenuRow = 'separator' | { label: string; enabled: boolean };

let pointer = { x: 0, y: 0 };
let dismissOpenMenu: (() => void) | undefined;

export function trackPointer(): void {
  for (const type of ['pointerdown', 'contextmenu'] as const) {
    addEventListener(type, ({ clientX, clientY }) => (pointer = { x: clientX, y: clientY }), { capture: true });
  }
}

function drawRow(row: MenuRow): HTMLElement {
  if (row === 'separator') return document.createElement('hr');
  const item = document.createElement('div');
  item.role = 'menuitem';
  item.ariaDisabled = String(!row.enabled);
  item.textContent = row.label;
  return item;
}

/** Answers the index of the chosen row. The menu never takes the focus, so that editing entries find the selection. */
export function showMenu(rows: MenuRow[]): Promise<number | undefined> {
  dismissOpenMenu?.();
  const { promise, resolve } = Promise.withResolvers<number | undefined>();
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  const menu = addOverlay('div');
  const elements = rows.map(drawRow);
  const choices = elements.filter((element) => element.ariaDisabled === 'false');
  let active: HTMLElement | undefined;

  // Every way of closing ends here, and a repeated call has no further effect. The index counts
  // separators and disabled rows too: in Cut, separator, Paste, choosing Paste answers 2.
  const finish = (chosen?: HTMLElement) => {
    listening.abort();
    menu.remove();
    resolve(chosen && elements.indexOf(chosen));
  };
  const activate = (item?: HTMLElement) => {
    active?.classList.remove('active');
    active = item;
    active?.classList.add('active');
  };
  const move = (step: number) => {
    // With nothing active, down starts from -1 and reaches 0, the first choice; up starts from 0
    // and reaches -1, which `at` reads as the last. With three choices, down from 2 wraps to 0.
    const from = active ? choices.indexOf(active) : Math.min(0, -step);
    activate(choices.at((from + step) % choices.length));
  };
  const keys: Record<string, () => void> = {
    ArrowDown: () => move(1),
    ArrowUp: () => move(-1),
    Enter: () => finish(active),
    Escape: () => finish(),
  };

  for (const item of choices) {
    item.addEventListener('pointerenter', () => activate(item));
    item.addEventListener('click', () => finish(item));
  }
  // Cancelling the default keeps the focus and the selection in the page.
  menu.addEventListener('mousedown', (event) => event.preventDefault());
  menu.addEventListener('click', (event) => event.stopPropagation());
  addEventListener('pointerdown', (event) => event.composedPath().includes(menu) || finish(), options);
  // Not capturing, unlike the others: a capturing listener would also hear every element in the
  // page lose focus, not just the window.
  addEventListener('blur', () => finish(), { signal: listening.signal });
  addEventListener(
    'keydown',
    (event) => {
      event.preventDefault();
      event.stopPropagation();
      keys[event.key]?.();
    },
    options,
  );
  dismissOpenMenu = finish;

  menu.role = 'menu';
  menu.popover = 'manual';
  menu.append(...elements);
  menu.showPopover();
  // Measured only once shown, as a hidden popover has no size. With the pointer at 950, a page
  // 1000 wide and a menu of 160, the left edge moves to 840.
  menu.style.left = `${Math.max(0, Math.min(pointer.x, innerWidth - menu.offsetWidth))}px`;
  menu.style.top = `${Math.max(0, Math.min(pointer.y, innerHeight - menu.offsetHeight))}px`;
  return promise;
}
