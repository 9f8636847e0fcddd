import { expect, type Page } from '@playwright/test';
import { writeFile } from 'node:fs/promises';
import { press } from './controls';

const header =
  'Collar ID,Acq. Time [UTC],SCTS [UTC],Origin,ECEF X [m],ECEF Y [m],ECEF Z [m],Dop,Fix Type,Mortality Status,' +
  'Temp [°C],Main [V],Beacon [V]';

/** 52.5° N, 13.4° E. */
const [x, y, z] = [3_785_071, 901_731, 5_036_905];

/** Positions in the layout of our export, ten minutes apart from the start of 2015. */
export function positionsCsv(collarId: number, count: number): string {
  const rows = Array.from({ length: count }, (_, index) => {
    const time = new Date(Date.UTC(2015, 0, 1, 0, 10 * index)).toISOString().slice(0, 19).replace('T', ' ');
    return `${collarId},${time},${time},Collar,${x + (index % 500)},${y},${z},1.4,3D Valid,Nothing Detected,17,3.60,3.00`;
  });
  return [header, ...rows].join('\n');
}

/** One fix, of 6 May 2014, in a file that names no collar. */
export function positionKpf(): Buffer {
  const file = Buffer.alloc(78 + 33);
  file.writeUInt32LE(0x5a5a5a5a, 4);
  file[24] = 1;
  const record = file.subarray(78);
  record.writeUInt32BE((Date.UTC(2014, 4, 6) - Date.UTC(2000, 0, 1)) / 1000);
  [x, y, z].forEach((metres, axis) => record.writeInt32BE(metres, 4 + 4 * axis));
  record.set([0b0011_0100, 7], 16);
  record.set([0, 180, 150, 120], 29);
  return file;
}

/** Writes the file and picks it with the table's import button. */
export async function chooseImportFile(page: Page, path: string, content: string | Buffer): Promise<void> {
  await writeFile(path, content);
  // Playwright's own file chooser would copy the whole file through the debugging port.
  const session = await page.context().newCDPSession(page);
  await session.send('Page.enable');
  await session.send('Page.setInterceptFileChooserDialog', { enabled: true });
  const opened = new Promise<{ backendNodeId?: number }>((resolve) => session.once('Page.fileChooserOpened', resolve));
  await page.getByRole('button', { name: /^Import from/ }).click();
  await session.send('DOM.setFileInputFiles', { files: [path], backendNodeId: (await opened).backendNodeId });
  await session.detach();
}

/** Imports the file into the table on screen while the cloud is away. */
export async function importOffline(page: Page, path: string, content: string | Buffer): Promise<void> {
  await chooseImportFile(page, path, content);
  await expect(page.getByText('Data will be uploaded during the next synchronization.')).toBeVisible();
  await press(page, 'Import');
  await expect(page.getByRole('dialog')).toBeHidden();
}
