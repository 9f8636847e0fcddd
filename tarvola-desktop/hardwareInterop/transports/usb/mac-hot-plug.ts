/*
 * Watches the USB list for devices coming and going, by notifications and by comparing snapshots
 * at an interval. Both lead to one request function, which merges requests made during a run into
 * a single further run.
 */
import { within } from '#desktop/support/waiting';
import type { HotPlugHandler } from '../transport';
import { getQuillmarkUsbDevices, modelKey } from './usb-devices';
import type { UsbStack } from './usb-stack';

const POLL_INTERVAL = 300;
const HANDLER_TIMEOUT = 15_000;

/**
 * Sorted, so a mere change of order in the list is not taken for a change of devices.
 */
function snapshot(stack: UsbStack): string {
  const models = [...Map.groupBy(getQuillmarkUsbDevices(stack), modelKey)];
  return models
    .map(([model, { length }]) => `${model}:${length}`)
    .sort()
    .join('|');
}

/** Runs the handler after every change, one run at a time. macOS loses notifications, so the list is polled too. */
export function watchHotPlug(stack: UsbStack, handler: HotPlugHandler): () => void {
  let isRunning = false;
  let isWanted = false;

  async function request(): Promise<void> {
    isWanted = true;
    if (isRunning) return;
    isRunning = true;
    while (isWanted) {
      // Cleared before the run, so a request arriving during it causes another round.
      isWanted = false;
      // Called inside `then`, so a handler that throws at once becomes a rejection, which the
      // catch below absorbs to keep the loop alive.
      const run = Promise.resolve().then(handler);
      await within(HANDLER_TIMEOUT, run, `USB handler timeout after ${HANDLER_TIMEOUT}ms`).catch(() => undefined);
    }
    isRunning = false;
  }

  let seen = snapshot(stack);
  const poll = setInterval(() => {
    const current = snapshot(stack);
    if (current === seen) return;
    seen = current;
    void request();
  }, POLL_INTERVAL).unref();
  stack.on('attach', request);
  stack.on('detach', request);
  // Runs the handler for what is already plugged in, without waiting for a change.
  void request();

  return () => {
    clearInterval(poll);
    stack.off('attach', request);
    stack.off('detach', request);
  };
}
