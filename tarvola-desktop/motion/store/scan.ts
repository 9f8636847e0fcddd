import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { DrQueryService } from '../dead-reckoning/dr-query.service';
import { createEntry, deleteMetaData, motionTransaction, renameRows, selectBin } from './bin-rows';
import { sectorTimeAt } from './files/file-extent';
import { readBinFormat } from './files/file-format';
import { isValidFilename, parseName } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';
import { blocksOf } from './files/sectors';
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

/** Drops what is known of all files, or of one collar's, and finds it again. It waits for a running scan. */
export function rebuild(collarId?: number): Promise<void> {
  return storeLock.run(async () => {
    await (collarId === undefined ? DrQueryService.deleteAll() : DrQueryService.deleteByCollar(collarId));
    for (const bin of await freeBins()) {
      if (bin.collarId === (collarId ?? bin.collarId)) await deleteMetaData(bin.name, bin.collarId);
    }
    await reconcile();
  });
}

/** Brings the database into line with the motion folder. The caller holds the store's lock. */
export async function reconcile(): Promise<void> {
  const names = new Set(MotionFileUtil.getFileNamesInDir());
  await followRenamedFiles(names);
  const sessionCounts = await SelectQuery.count.groupedByKey(MotionSessionEntity, 'binName');
  for (const bin of await freeBins()) {
    const isGone = !names.has(bin.name);
    if (isGone) LogUtil.do(`File ${bin.name} not found, deleting meta data.`);
    if (isGone || isStale(bin, sessionCounts.get(bin.name))) await deleteMetaData(bin.name, bin.collarId);
  }
  for (const name of names) {
    // One unreadable file must not hide the others, nor end the login or synchronisation that scans.
    if (isValidFilename(name) && !heldFiles.has(name)) await scanFile(name).catch(CatchUtil.log(`scan of ${name}`));
  }
}

/**
 * The application ended between a read's renaming of a file and of its rows, or the user put a later read in the place
 * of an earlier one. That must not cost the calibrations. The file may hold more than its rows know of, so it is
 * scanned at once, before its new size could make the rows look stale.
 */
async function followRenamedFiles(names: Set<string>): Promise<void> {
  for (const bin of (await freeBins()).filter(({ name }) => !names.has(name))) {
    const name = [...names].find((candidate) => isLaterName(candidate, bin));
    if (!name || (await selectBin(name))) continue;
    await motionTransaction(async () => {
      await renameRows(bin.name, name);
      if (bin.scanTimestamp) await UpdateQuery.byKey(MotionBinEntity, { scanTimestamp: null }, ['name', name]);
    });
    await scanFile(name).catch(CatchUtil.log(`scan of ${name}`));
  }
}

function isLaterName(name: string, bin: MotionBinEntity): boolean {
  if (!isValidFilename(name)) return false;
  const { collarId, dataType, readTime, exported } = parseName(name);
  const isLater = collarId === bin.collarId && dataType === bin.dataType && readTime > bin.readTime && !exported;
  return isLater && sectorTimeAt(name, bin.numberOfSectors - 1, bin.hasHeader) === bin.latestSectorTime;
}

async function freeBins(): Promise<MotionBinEntity[]> {
  return (await SelectQuery.all(MotionBinEntity)).filter(({ name }) => !heldFiles.has(name));
}

function isStale(bin: MotionBinEntity, sessionCount = 0): boolean {
  const { name, numberOfBlocks, readTime, scanTimestamp } = bin;
  const blocks = blocksOf(MotionFileUtil.size(name));
  // A read takes the scan's time away until its own sessions are stored, but it leaves its own time.
  const isOld = Math.max(scanTimestamp ?? 0, readTime) < FRAGMENTED_BEFORE;
  const isFragmented = isOld && sessionCount > MAX_UNFRAGMENTED_SESSIONS;
  return isFragmented || (blocks > 0 && blocks !== numberOfBlocks && !isInterruptedRead(bin));
}

/** The application ended while a device read was appending: the file has only grown, so its sessions still hold. */
function isInterruptedRead({ name, scanTimestamp, numberOfSectors, hasHeader, latestSectorTime }: MotionBinEntity) {
  return !scanTimestamp && sectorTimeAt(name, numberOfSectors - 1, hasHeader) === latestSectorTime;
}

async function scanFile(name: string): Promise<void> {
  const bin = (await selectBin(name)) ?? (await adopt(name));
  if (bin && !bin.scanTimestamp) await refresh(bin, 'fill');
}

async function adopt(name: string): Promise<MotionBinEntity | undefined> {
  const format = readBinFormat(name);
  if (!format) return undefined;
  LogUtil.do(`motion format of ${name}: ${format}`);
  return createEntry(name, format);
}
