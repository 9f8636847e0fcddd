import type { CDPSession } from 'puppeteer-core';
import type { BluetoothChoice } from '../interfaces/windows';

/** Takes the page's requests for a Bluetooth device away from the browser's own chooser. */
export async function watchBluetooth(session: CDPSession, offer: (choice: BluetoothChoice) => void): Promise<void> {
  session.on('DeviceAccess.deviceRequestPrompted', ({ id, devices }) => {
    offer({
      addresses: devices.map((device) => device.id),
      pick(deviceId) {
        const answer = deviceId
          ? session.send('DeviceAccess.selectPrompt', { id, deviceId })
          : session.send('DeviceAccess.cancelPrompt', { id });
        // The request may have ended meanwhile, which the page learns by itself.
        answer.catch(() => undefined);
      },
    });
  });
  await session.send('DeviceAccess.enable');
}

export async function watchConsole(session: CDPSession, print: (message: string) => void): Promise<void> {
  session.on('Runtime.consoleAPICalled', ({ args }) => {
    print(
      args.map(({ value, description, type }) => description ?? (value === undefined ? type : String(value))).join(' '),
    );
  });
  await session.send('Runtime.enable');
}
