import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { createEntry, deleteMetaData, reclaimMissing, selectAllBins } from './bin-rows';
import { describedPart } from './files/file-extent';
import { readBinFormat } from './files/file-format';
import { isValidFilename } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';
import { refresh } from './refresh';
import { heldFiles, storeLock } from './store-access';

/** Until this day session detection broke some recordings into many pieces; such files are examined anew. */
const FRAGMENTED_BEFORE = Date.UTC(2026, 8, 7);
const MAX_UNFRAGMENTED_SESSIONS = 50;

let isScanning = false;

/** Does nothing while another scan is under way. */
export async function scan(): Promise<void> {
  LogUtil.do('MotionHardware.scan');
  if (isScanning) return LogUtil.do('already scanning');
  isScanning = true;
  await storeLock.run(reconcile).finally(() => (isScanning = false));
}

/** Searches all files anew, or one collar's. It waits for a running scan. */
export function rebuild(collarId?: number): Promise<void> {
  return storeLock.run(async () => {
    for (const bin of await freeBins()) {
      if (bin.collarId === (collarId ?? bin.collarId)) await forget(bin);
    }
    await reconcile();
  });
}

/** Brings the database into line with the motion folder. The caller holds the store's lock. */
export async function reconcile(): Promise<void> {
  await forgetFragmented();
  const names = MotionFileUtil.getFileNamesInDir().filter((name) => isValidFilename(name) && !heldFiles.has(name));
  const bins = new Map((await freeBins()).map((bin) => [bin.name, bin]));
  for (const name of names) {
    // One unreadable file must not hide the others, nor end the login or synchronisation that scans.
    await scanFile(name, bins.get(name)).catch(CatchUtil.log(`scan of ${name}`));
    bins.delete(name);
  }
  for (const name of bins.keys()) {
    LogUtil.do(`File ${name} not found, deleting meta data.`);
    await deleteMetaData(name);
  }
  await reclaimMissing();
}

async function freeBins(): Promise<MotionBinEntity[]> {
  return (await selectAllBins()).filter(({ name }) => !heldFiles.has(name));
}

/** The file counts as another one. Its sessions stay until those that it holds have been found. */
function forget({ name }: MotionBinEntity): Promise<void> {
  return UpdateQuery.byKey(MotionBinEntity, { latestSectorTime: -1 }, ['name', name]);
}

async function forgetFragmented(): Promise<void> {
  const sessionCounts = await SelectQuery.count.groupedByKey(MotionSessionEntity, 'binName');
  for (const bin of await freeBins()) {
    // A read takes the scan's time away until its own sessions are stored, but it leaves its own time.
    const isOld = Math.max(bin.scanTimestamp ?? 0, bin.readTime) < FRAGMENTED_BEFORE;
    if (isOld && (sessionCounts.get(bin.name) ?? 0) > MAX_UNFRAGMENTED_SESSIONS) await forget(bin);
  }
}

async function scanFile(name: string, known?: MotionBinEntity): Promise<void> {
  const bin = known ?? (await adopt(name));
  if (bin && !(bin.scanTimestamp && describedPart(bin) === 'all')) await refresh(bin);
}

async function adopt(name: string): Promise<MotionBinEntity | undefined> {
  const format = readBinFormat(name);
  if (!format) return undefined;
  LogUtil.do(`motion format of ${name}: ${format}`);
  return createEntry(name, format);
}
