import type { DeviceConnection } from '#common/records/devices/connection';
import type { DeviceDataType } from '#common/records/enumerations/connection';
import type { MotionDataType } from '#common/records/enumerations/motion';
import { Check } from '#desktop/database/checks/check';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { IdentifierHardware } from '#desktop/device-facts/identifier.hardware';
import { UtilHardware } from '#desktop/device-facts/util.hardware';
import { CatchUtil } from '#desktop/support/catch.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { firstSectorPosition, SECTOR_IN_BLOCK } from '../library/sectors/sector-layout';
import { createEntry, deleteByName, motionTransaction, renameBin, selectBin, selectRecent } from './bin-rows';
import { getName, type ParsedName } from './files/file-name';
import { MotionFileUtil } from './files/motion-file.util';
import { blocksOf, BYTE_IN_BLOCK, BYTE_IN_SECTOR, sectorTimes } from './files/sectors';
import { refresh } from './refresh';
import { heldFiles, storeLock } from './store-access';

export interface NewData {
  hasNewData: boolean;
  hasNewBlock: boolean;
}

export function toType(dataType: MotionDataType): 'MAGNETIC_FIELD' | 'ACCELERATION' {
  return dataType === 'MAG' ? 'MAGNETIC_FIELD' : 'ACCELERATION';
}

export function fromType(dataType: DeviceDataType): MotionDataType {
  return dataType === 'MAGNETIC_FIELD' ? 'MAG' : 'ACC';
}

/**
 * Continues the collar's newest file, or answers nothing when it had to start a new one. Once this has succeeded, the
 * file is kept from scans until `endRead`.
 */
export function prepareRead(connection: DeviceConnection, dataType: MotionDataType) {
  return storeLock.run(async (): Promise<NewData | undefined> => {
    const collarId = connection.deviceId;
    const bin = await newestComplete(collarId, dataType);
    if (!bin) LogUtil.do('No bin file yet. Creating new file.');
    const newData = bin && (await continueFile(bin, connection));
    const name = bin && newData ? await update(bin, newData.hasNewData) : await startFile(collarId, dataType);
    heldFiles.hold(dataType, collarId, name);
    return newData;
  });
}

export async function readVariables(dataType: MotionDataType, connection: DeviceConnection) {
  const { name, numberOfBlocks } = Check.found(await fileOfRead(dataType, connection.deviceId, false));
  return {
    startBlock: numberOfBlocks,
    blockAmount: listedBlocks(connection, dataType) - numberOfBlocks,
    binName: name,
  };
}

/** Counts what the read has brought and finds its sessions. */
export function afterRead(dataType: MotionDataType, collarId: number): Promise<void> {
  LogUtil.do(`MotionHardware.afterRead ${dataType},${collarId}`);
  return storeLock.run(async () => {
    const bin = await fileOfRead(dataType, collarId, true);
    if (bin) await refresh(bin);
  });
}

/** The file that a read is appending to or, when none is under way, the newest one. */
function fileOfRead(dataType: MotionDataType, collarId: number, includeExports: boolean) {
  const name = heldFiles.nameOf(dataType, collarId);
  return name ? selectBin(name) : selectRecent(collarId, dataType, includeExports);
}

/** The newest file with a row that matches it, after catching up on a read that was interrupted. */
async function newestComplete(collarId: number, dataType: MotionDataType): Promise<MotionBinEntity | undefined> {
  const bin = await selectRecent(collarId, dataType);
  if (!bin) return undefined;
  const size = MotionFileUtil.size(bin.name);
  if (size > bin.numberOfBlocks * BYTE_IN_BLOCK + firstSectorPosition(bin.format)) {
    LogUtil.do(`${bin.name}: updateMetaData`);
    await refresh(bin);
    return selectBin(bin.name);
  }
  if (size === 0) await deleteByName(bin.name, 'All sectors empty');
  return size > 0 && blocksOf(size) >= bin.numberOfBlocks ? bin : undefined;
}

function listedBlocks(connection: DeviceConnection, dataType: MotionDataType): number {
  return (UtilHardware.dataAmount(connection, toType(dataType)) ?? 0) / BYTE_IN_BLOCK;
}

async function blocksOnDevice(connection: DeviceConnection, dataType: MotionDataType): Promise<number> {
  const [subsystemIdentifier, identifier] = Check.found(IdentifierHardware.dataType(toType(dataType)));
  const size = await Lib.provider.devices.read
    .parameter(connection, { subsystemIdentifier, identifier })
    .catch(CatchUtil.ignore());
  const reported = Number(size?.data) / BYTE_IN_BLOCK;
  const listed = listedBlocks(connection, dataType);
  if (reported !== listed) LogUtil.do(`connectionBlocks ${reported} != dataAmount ${listed}`);
  return reported || listed;
}

/** Brings the stored blocks up to date. Nothing when the device's memory no longer continues the file. */
async function continueFile(bin: MotionBinEntity, connection: DeviceConnection): Promise<NewData | undefined> {
  const blocks = await blocksOnDevice(connection, bin.dataType);
  if (blocks < bin.numberOfBlocks) {
    LogUtil.do(`Fewer blocks on collar: ${blocks}<${bin.numberOfBlocks}. Creating new file.`);
    return undefined;
  }
  const last = bin.numberOfSectors - 1;
  const end = bin.numberOfBlocks * SECTOR_IN_BLOCK;
  const readFrom = (sector: number) =>
    Lib.provider.devices.read.motionSector(connection, bin.dataType, sector, Math.min(end - sector, SECTOR_IN_BLOCK));
  const rest = await readFrom(last);
  const [time = 0, ...laterTimes] = sectorTimes(rest);
  if (time !== bin.latestSectorTime) {
    LogUtil.do(`Timestamp did not match: ${time}!=${bin.latestSectorTime}. Creating new file.`);
    return undefined;
  }
  const hasNewBlock = blocks > bin.numberOfBlocks;
  const hasNewData = hasNewBlock || laterTimes.some(Boolean);
  LogUtil.do(`hasNewBlock: ${hasNewBlock}, hasNewData: ${hasNewData}`);
  // The download begins behind the stored blocks, so those that were still erased have to be fetched here.
  for (let sector = last; hasNewData && sector < end; sector += SECTOR_IN_BLOCK) {
    const bytes = sector === last ? rest : await readFrom(sector);
    MotionFileUtil.overwrite(bin.name, firstSectorPosition(bin.format) + sector * BYTE_IN_SECTOR, bytes);
  }
  return { hasNewData, hasNewBlock };
}

/** A name with the present time, or the next free second, that makes the file the collar's newest. */
async function newestName(parts: Pick<ParsedName, 'collarId' | 'dataType' | 'isV2'>, ownName?: string) {
  const { collarId, dataType, isV2 } = parts;
  const recent = await selectRecent(collarId, dataType);
  const earliest = recent ? recent.readTime + (recent.name === ownName ? 0 : 1000) : 0;
  for (let readTime = Math.max(Date.now(), earliest); ; readTime += 1000) {
    const name = getName({ collarId, dataType, isV2, readTime });
    if (name === ownName || !MotionFileUtil.exists(name)) return name;
  }
}

async function startFile(collarId: number, dataType: MotionDataType): Promise<string> {
  LogUtil.do('MotionHardware.startFile');
  const name = await newestName({ collarId, dataType, isV2: true });
  MotionFileUtil.create(name);
  await createEntry(name);
  return name;
}

/** Moves a file to the present read time. One that still waits for its sessions goes on waiting. */
async function update(bin: MotionBinEntity, hasNewData: boolean): Promise<string> {
  LogUtil.do('MotionHardware.update');
  const name = await newestName(bin, bin.name);
  const afterScan = hasNewData ? null : Date.now();
  const scanTimestamp = bin.scanTimestamp ? afterScan : (bin.scanTimestamp ?? null);
  await motionTransaction(async () => {
    await UpdateQuery.byKey(MotionBinEntity, { scanTimestamp }, ['name', bin.name]);
    if (name !== bin.name) await renameBin(bin.name, name);
  });
  LogUtil.do(`Updated meta data for ${name}.`);
  return name;
}
