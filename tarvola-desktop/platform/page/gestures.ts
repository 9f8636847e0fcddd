import type { Messages } from '../interfaces/channel';
import type { KeyPress } from '../interfaces/windows';

/** The browser's own shortcuts (new tab, reload, print, zoom, history and so on) have no place in our windows. */
function isBrowserShortcut({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): boolean {
  if (/^F(1|3|5|6|7|12)$/.test(key)) return true;
  if (shiftKey && key === 'Escape') return true;
  // Control with Alt is how many keyboards type special characters.
  if (ctrlKey && altKey) return false;
  if (altKey) return /^(ArrowLeft|ArrowRight|Home)$/.test(key) && !navigator.platform.startsWith('Mac');
  if (!ctrlKey && !metaKey) return false;
  return /^[-+=0dfghjlnoprstu]$/i.test(key) || (shiftKey && /^([bcim]|Delete)$/i.test(key));
}

/** Calls back where the event's journey ends, unless the page has dealt with it on the way. */
function whenUnhandled(event: Event, callback: () => void): void {
  const journey = new AbortController();
  const check = () => {
    if (!event.cancelBubble && event.currentTarget !== window) return;
    journey.abort();
    if (event.defaultPrevented) return;
    event.preventDefault();
    callback();
  };
  for (const stop of event.composedPath())
    stop.addEventListener(event.type, check, { signal: journey.signal, passive: false });
  setTimeout(() => journey.abort());
}

export function reportGestures(shell: Messages): void {
  addEventListener(
    'keydown',
    (event) => {
      // Autofill raises key events that have no key.
      if (!event.isTrusted || !event.key) return;
      if (isBrowserShortcut(event)) whenUnhandled(event, () => undefined);
      const press: KeyPress = { key: event.key, control: event.ctrlKey, alt: event.altKey };
      if (press.control !== press.alt || /^F\d+$/.test(press.key)) shell.send('key', press);
    },
    { capture: true },
  );
  addEventListener(
    'wheel',
    (event) => {
      if (event.ctrlKey && event.deltaY)
        whenUnhandled(event, () => shell.send('zoom', event.deltaY < 0 ? 'in' : 'out'));
    },
    { capture: true, passive: false },
  );
  addEventListener('contextmenu', (event) => whenUnhandled(event, () => shell.send('context-menu')), { capture: true });
}
