/*
 * Publishes the page's link to the shell as the global `_windowMessages`.
 */
import { connectToShell, publish } from './connect';

publish('_windowMessages', connectToShell());
