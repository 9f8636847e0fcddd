import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { demoFolder } from './demo-folder';

const file = () => join(demoFolder(), 'stand-ins', 'device-address');

/** Where the simulated devices of the running application are steered; nothing when it does not run. */
export async function findDeviceAddress(): Promise<string | undefined> {
  try {
    const address = await readFile(file(), 'utf8');
    await fetch(address, { signal: AbortSignal.timeout(5000) });
    return address;
  } catch {
    return undefined;
  }
}

/** A second start only brings the first one's window forward, so the first one's address stays. */
export async function leaveDeviceAddress(address: string): Promise<void> {
  if (await findDeviceAddress()) return;
  await mkdir(dirname(file()), { recursive: true });
  await writeFile(file(), address);
}
