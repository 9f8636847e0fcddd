/*
 * Gathers what a test may do inside the trial shell, as one object whose keys are the names that
 * Trial.call accepts. Each operation runs in the shell's process and reaches the real platform,
 * windows and services, and its result goes back to the test. The Bluetooth operations share the
 * last offer of devices, so they depend on the order of calls.
 */
import type { FetchEndpointRequest } from '#common/channel/fetch-endpoint';
import type { BluetoothChoice } from '#desktop/platform/interfaces/windows';
import { applicationOrigin } from '#desktop/platform/origin';
import { Platform } from '#desktop/platform/platform';
import { HandleHelp } from '#desktop/shell/handlers/handle.help';
import { ContextMenuHelp } from '#desktop/shell/windows/context-menu.help';
import { WindowService } from '#desktop/shell/windows/window.service';
import { Lib } from '#desktop/support/lib';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { cloudOperations } from './cloud-operations';
import { driverOperations } from './driver-operations';

/**
 * Stays undefined until a scan has offered devices, and each later offer replaces it.
 */
let choice: BluetoothChoice | undefined;

export const operations = {
  ...driverOperations,
  ...cloudOperations,
  answerWith: (name: string, value: unknown) => Platform.channel.handle(name, () => value),
  echo: (name: string) => Platform.channel.handle(name, (...args) => args),
  // The failure is returned as a value, not thrown.
  refuseSync: (error: string) => HandleHelp.do('app', 'sync', () => ({ success: false, error })),
  notify: (name: string, ...args: unknown[]) => WindowService.send(name, ...args),

  mainWindow() {
    // Without a main window the fields are undefined, and the call does not fail.
    const { normalBounds, isMaximized, zoomFactor } = WindowService.tarvola ?? {};
    return { ...normalBounds, isMaximized, zoomFactor };
  },
  loadIntoMainWindow: (address: string) => WindowService.tarvola?.load(address),
  menu: (labels: string[]) => ContextMenuHelp.open(labels, WindowService.getParent()),
  authorize: (address: string, redirect: string) => WindowService.authorizeEsri(address, redirect),
  selectFiles: (extensions: string[]) => Lib.provider.selectFiles(extensions),
  selectDir: () => Lib.provider.selectDir(),

  /** Completes when the user cancels. */
  synchronize: (text: string) => new Promise<void>((onCancel) => ProgressWindowService.sync({ text, onCancel })),
  progress: (percent: number, text: string) => ProgressWindowService.progress(percent, text),

  async fetch(request: FetchEndpointRequest) {
    const page = await WindowService.loadFetchWindow();
    await page.setUserAgent('Trial/1');
    return page.fetch(request);
  },

  /** Answers the name of the device that the page got. */
  async scanBluetooth() {
    const window = WindowService.loadBleWindow();
    window.events.on('bluetooth-devices', (offered) => (choice = offered));
    await window.load(`${applicationOrigin}/bluetooth.html`);
    // The listener is set before the click, so the page's answer cannot be missed. The result
    // comes only once the page's request is settled, so a caller must pick a device while this
    // call is still pending.
    const chosen = new Promise<string>((resolve) => window.messages.on('chosen', resolve));
    await window.click('button');
    return chosen;
  },
  bluetoothAddresses: () => choice?.addresses,
  // Does nothing when no devices have been offered yet.
  pickBluetooth: (address: string) => choice?.pick(address),

  isSecure: () => Platform.secureStorage.isAvailable(),
  encrypt: (text: string) => Platform.secureStorage.encrypt(text),
  decrypt: (bytes: Uint8Array) => Platform.secureStorage.decrypt(bytes),
};
