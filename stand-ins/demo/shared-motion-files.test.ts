import type { PositionDto } from '#common/records/events/position';
import type { DownloadUrlDto, SharedMotionFileDto } from '#common/records/motion/motion-file';
import { DeadReckoningEndpoint } from '#desktop/motion/library/dead-reckoning.endpoint';
import { SessionImportService } from '#desktop/motion/library/sessions/session-import.service';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { zstdDecompressSync } from 'node:zlib';
import { afterAll, expect, test } from 'vitest';
import { wholeDevice } from '../cloud/store/event-query';
import { CloudClient } from '../testing/cloud-client';
import { useStandIns } from '../testing/use-stand-ins';
import { DAY } from './time';

const BASE = '/web/devices/collars/shared-motion-files';

const cloud = await useStandIns('demo');
const folder = mkdtempSync(join(tmpdir(), 'shared-motion-'));
afterAll(() => rmSync(folder, { recursive: true }));

/**
 * Asks the cloud for a download address, unpacks what it fetches and writes it to disk, because
 * the importer reads from a path.
 */
async function downloadSession(
  client: CloudClient,
  { name, collarId, dataType = 'ACC', numberOfSectors = 0 }: SharedMotionFileDto,
) {
  const { downloadUrl } = await client.call<DownloadUrlDto>(`GET ${BASE}/${name}/download-url`);
  const filePath = join(folder, name);
  writeFileSync(filePath, zstdDecompressSync(await (await fetch(downloadUrl)).arrayBuffer()));
  const bin = { filePath, format: 'COLLAR', collarId, dataType, numberOfSectors } as const;
  // The end sector is included, so a file of 100 sectors is read from 0 to 99.
  const sessions = SessionImportService.do(bin, { start: 0, end: numberOfSectors - 1 });
  expect(sessions).toHaveLength(1);
  expect(Date.parse(sessions[0].endDate) - Date.parse(sessions[0].startDate)).toBeGreaterThan(DAY);
  return sessions[0];
}

test("the demo's shared motion files calibrate against their collar's fixes", async () => {
  const client = await CloudClient.signIn(cloud.url);
  const files = await client.call<SharedMotionFileDto[]>(`GET ${BASE}`);
  // The two sessions are told apart by position alone, so the cloud has to list the ACC file
  // before the MAG file, the order in which filesOf makes them.
  const [accSession, magSession] = await Promise.all(files.map((file) => downloadSession(client, file)));

  const positions: PositionDto[] = cloud.store.events.list('Position', [wholeDevice(accSession.collarId)], {
    afterUTC: accSession.startDate,
  });
  // The query bounds the start, so the end is cut here; comparing as text works because ISO times
  // of one form sort by time. Positions without a fix have no coordinates and drop out.
  const fixes = positions.flatMap(({ latitude, longitude, acquisitionTime = '' }) =>
    latitude && longitude && acquisitionTime < accSession.endDate ? [{ latitude, longitude, acquisitionTime }] : [],
  );
  expect(fixes.length).toBeGreaterThan(150);
  const config = { threads: 0, attitude: { enabled: false } };
  const [{ cost, optimize }] = await DeadReckoningEndpoint.calibrate(fixes, { accSession, magSession, config });
  // The limit grows with the way covered: for a GPS distance of 10000 the cost has to stay below
  // 3000.
  expect(cost).toBeLessThan(0.3 * optimize.gpsDistance);
});
