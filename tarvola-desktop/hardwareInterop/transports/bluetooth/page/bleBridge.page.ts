/*
 * Connects the bridge page to its button, whose click starts a scan.
 */
import { pageMessages } from '#desktop/platform/page/page-messages';
import { BridgePage } from './bridge-page';

const page = new BridgePage(navigator.bluetooth, pageMessages);
document.querySelector('#scanBtn')?.addEventListener('click', () => void page.scan());
