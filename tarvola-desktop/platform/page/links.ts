import type { Messages } from '../interfaces/channel';
import { isOwnAddress } from '../origin';

/** A page gets no further browser windows: what it would open in one goes to the user's default program. */
export function keepLinksOut(shell: Messages): void {
  const openOutside = (address: string) => {
    if (address && !isOwnAddress(address)) shell.send('open-external', address);
  };

  window.open = (address) => {
    openOutside(address ? new URL(address, location.href).href : '');
    return null;
  };

  const followLink = (event: MouseEvent) => {
    const link = event.composedPath().find((stop) => stop instanceof HTMLAnchorElement);
    if (!link || event.defaultPrevented || event.button > 1 || link.hasAttribute('download')) return;
    const wantsWindow =
      link.target === '_blank' || event.button === 1 || event.ctrlKey || event.metaKey || event.shiftKey;
    if (!wantsWindow && !/^(mailto|tel):$/.test(link.protocol)) return;
    event.preventDefault();
    openOutside(link.href);
  };
  addEventListener('click', followLink);
  addEventListener('auxclick', followLink);

  // This address needs no request, so the shell's navigation guard would hear of it too late.
  navigation.addEventListener('navigate', (event) => {
    if (event.destination.url.startsWith('about:')) event.preventDefault();
  });
}
