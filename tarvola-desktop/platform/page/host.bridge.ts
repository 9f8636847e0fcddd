/*
 * Links the page to the shell: gestures, outbound links and the page's start are reported outward,
 * while menus, progress and blocking are drawn when the shell asks.
 */
import { connectToShell } from './connect';
import { reportGestures } from './gestures';
import { keepLinksOut } from './links';
import { showMenu, trackPointer } from './menu';
import { showBlocked, showProgress } from './window-state';

const shell = connectToShell();

trackPointer();
reportGestures(shell);
keepLinksOut(shell);
shell.handle('menu', showMenu);
shell.on('progress', showProgress);
shell.on('blocked', (isBlocked: boolean) => showBlocked(isBlocked, () => shell.send('blocked-input')));
addEventListener('DOMContentLoaded', () => shell.send('start'));
