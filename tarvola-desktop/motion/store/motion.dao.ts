/*
 * Answers requests about motion recordings: it lists files and sessions, serves samples, and
 * scans, imports, exports, corrects and deletes. Names and ids from a request are first turned
 * into stored rows, and the user's role for the collar is checked on those rows, mostly through
 * `ownFile`, `ownSession` and `readableSession`. Work on files then goes to `MotionHardware` and
 * work on samples to `MotionEndpoint`. Methods under `CatchUtil.success` answer a failure as a
 * result, while the others reject. `scanFiles` also records whether the motion folder can be
 * reached.
 */
import { ErrorEnum } from '#common/error.enum';
import { MotionDataType } from '#common/records/enumerations/motion';
import type {
  MotionDataRequest,
  MotionDataResponse,
  MotionOffsetRequest,
  MotionOffsetResult,
  RawSectorDto,
} from '#common/records/motion/motion-data';
import type {
  MotionBinDto,
  MotionCsvExportOptions,
  MotionSessionDto,
  MotionSessionFilter,
} from '#common/records/motion/motion-file';
import type { SuccessResult } from '#common/records/result';
import { RoleEnum } from '#common/records/role';
import { Check } from '#desktop/database/checks/check';
import { MotionCheck } from '#desktop/database/checks/motion.check';
import { MotionBinEntity } from '#desktop/database/entities/motion/motion-bin.entity';
import { MotionSessionEntity } from '#desktop/database/entities/motion/motion-session.entity';
import { LibService } from '#desktop/database/lib.service';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { UpdateQuery } from '#desktop/database/queries/update.query';
import { CatchUtil } from '#desktop/support/catch.util';
import { FileUtil } from '#desktop/support/file.util';
import { Lib } from '#desktop/support/lib';
import { LogUtil } from '#desktop/support/log.util';
import { closeProgressAfter } from '#desktop/support/progress/close-after';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { writeExport } from '#desktop/support/progress/write-export';
import { SortUtil } from '#desktop/support/sort.util';
import { DrQueryService } from '../dead-reckoning/dr-query.service';
import { MotionEndpoint } from '../library/motion.endpoint';
import { deleteByName, deleteSessions, selectBin, sessionsOf } from './bin-rows';
import { CsvExportMotionHardware } from './csv-export/csv-export-motion.hardware';
import { CsvTemperatureExportMotionHardware } from './csv-export/csv-temperature-export-motion.hardware';
import { MotionFileUtil } from './files/motion-file.util';
import { MotionHardware } from './motion.hardware';
import { filterSessions } from './session-filter';
import { heldFiles } from './store-access';

/**
 * The dates are compared as text, which matches their order in time as long as they are all ISO
 * strings of one form in UTC.
 */
type Span = Pick<MotionSessionDto, 'startDate' | 'endDate'>;

/** Serves the `motion` channels. Of a page's session and file records only the keys count; the rest is read here. */
export class MotionDao {
  /**
   * Built from sessions and not from files, so a collar whose file holds no session is missing
   * here. The set leaves one entry for each collar.
   */
  @MotionCheck.access
  static async collarsWithData(): Promise<number[]> {
    const { sessions } = await MotionDao._getAllSessions();
    return [...new Set(sessions.map(({ collarId }) => collarId))];
  }

  @MotionCheck.access
  static async getSessions(filter?: MotionSessionFilter): Promise<MotionSessionDto[]> {
    // `ownFiles` would silently drop the collars of others, so this check is what turns such a
    // request into a refusal. An empty list skips it and then matches no collar.
    if (filter?.collarIds?.length) await Check.role.owns('collar', [...new Set(filter.collarIds)], RoleEnum.READER);
    const { sessions, binFiles } = await MotionDao._getAllSessions(filter);
    // Each type is filtered by itself, so an ACC session is never weighed against a MAG session,
    // and ACC comes first in the answer.
    return [MotionDataType.ACC, MotionDataType.MAG].flatMap((type) => {
      const isOfType = ({ dataType }: { dataType: MotionDataType }) => dataType === type;
      return filterSessions(type, sessions.filter(isOfType), binFiles.filter(isOfType).length);
    });
  }

  /** The own files with all their sessions, duplicates and short ones included. */
  static async _getAllSessions(filter?: MotionSessionFilter) {
    const binFiles = await ownFiles(filter);
    return { sessions: await sessionsOf(binFiles), binFiles };
  }

  @CatchUtil.success
  static async deleteSession(id: number): Promise<SuccessResult> {
    Check.id(id);
    const { bin } = await ownSession(id, RoleEnum.DATA_MANAGER);
    // A device read holds its file until `MotionHardware.endRead` releases it, and deleting in
    // between would take the file away from under it.
    Check.do(!heldFiles.has(bin.name), ErrorEnum.ALREADY_IN_USE);
    // Calibrations are removed for this one session only; those of the file's other sessions stay.
    await DrQueryService.deleteBySessions(bin.collarId, [id]);
    await deleteSessions([id]);
    // Counted after the deletion, so 0 means that this was the last session. The file then goes
    // too, since nothing in the list would lead to it any more.
    const left = await SelectQuery.count.byKey(MotionSessionEntity, ['binName', bin.name]);
    if (left === 0) await deleteByName(bin.name, 'deleted all sessions');
    return { success: true };
  }

  static async getData(request: MotionDataRequest): Promise<MotionDataResponse> {
    Check.input(request?.session, request?.startDate, request?.endDate);
    // From here on the stored session replaces the one in the request, so its path, format and
    // sectors do not depend on what the page sent.
    const session = await readableSession(request.session, request);
    // A copy, so that switching the temperature off does not alter the caller's request. A missing
    // `responseIncludes` becomes an empty object.
    const responseIncludes = { ...request.responseIncludes };
    if (session.binFormat !== 'COLLAR') responseIncludes.temperature = false;
    const { dataThreads, sampleLimit } = Lib.motionConfig;
    return Check.found(await MotionEndpoint.data({ ...request, session, responseIncludes }, dataThreads, sampleLimit));
  }

  static async getOffset(request: MotionOffsetRequest): Promise<MotionOffsetResult> {
    // The session is optional, but if one is named it must be readable and must contain the
    // requested dates. The samples in `data` are required in either case.
    if (request?.session) await readableSession(request.session, request);
    const data = request?.data;
    Check.do(data?.length, ErrorEnum.INVALID_INPUT);
    return MotionEndpoint.offset({ ...request, data });
  }

  @LogUtil.args
  static async scanFiles(deleteMetaData?: boolean, collarId?: number): Promise<void> {
    const hasAccess = MotionFileUtil.access();
    // Recorded before the early return, so that a missing folder is remembered too and a later
    // scan can lift the refusal.
    if (LibService.databaseConnection) LibService.databaseConnection.motionBinAccess = hasAccess;
    if (!hasAccess) return LogUtil.do(`No access to the motion directory: "${MotionFileUtil.path()}".`);
    // `deleteMetaData` wins over `collarId`: with both given, everything is rebuilt and not just
    // that collar.
    if (deleteMetaData) return MotionHardware.rebuild();
    return collarId ? MotionHardware.rebuild(collarId) : MotionHardware.scan();
  }

  @CatchUtil.success
  static async csvExport(options: MotionCsvExportOptions): Promise<SuccessResult> {
    Check.input(options?.separator, options?.split);
    Check.do(Array.isArray(options.sessions) && options.sessions.length > 0, ErrorEnum.INVALID_INPUT);
    // A missing id becomes NaN, so it stays in the list for the check instead of dropping out
    // unnoticed.
    const ids = options.sessions.map(({ id }) => id ?? NaN);
    Check.ids(ids);
    // Sorted by start, so the first entry gives the start of the whole export. The rows come from
    // the database, and of the page's sessions only the ids are used.
    const sessions = SortUtil.byDate(await SelectQuery.dto.byId(MotionSessionEntity, ids), (it) => it.startDate);
    // An id without a row makes the result shorter than the request, which is refused rather than
    // exported in part.
    Check.do(sessions.length === ids.length, ErrorEnum.INVALID_INPUT);
    const [{ collarId, binFormat, startDate }] = sessions;
    await Check.role.own('collar', collarId, RoleEnum.READER);
    Check.motion.sessions(sessions);
    // The session that starts last need not be the one that ends last.
    const endDate = sessions.reduce((end, session) => (session.endDate > end ? session.endDate : end), startDate);
    // The limits are the earliest start and the latest end of all chosen sessions, so a window may
    // reach across several of them.
    checkWithin({ startDate, endDate }, options);
    const request = {
      ...options,
      sessions,
      startDate: options.startDate || startDate,
      // The pages name the last session's end when they mean all of its last day.
      endDate: options.endDate === endDate ? undefined : options.endDate,
      withTemperature: options.withTemperature && binFormat !== 'MOTION',
    };

    // The user is asked only after all checks have passed. Closing the dialog without a folder
    // ends the export as cancelled.
    const folder = await Lib.provider.selectDir('Select Export Directory');
    Check.do(folder, ErrorEnum.CANCEL);
    const exporter = options.doOnlyTemperature ? CsvTemperatureExportMotionHardware : CsvExportMotionHardware;
    // The cancel flag lies on the exporter class that was chosen above, so the window has to be
    // opened after that choice.
    ProgressWindowService.motionExport('csv', () => (exporter.cancel = true));
    const onProgress = ProgressWindowService.whileOpen(ProgressWindowService.progress);
    await closeProgressAfter(exporter.do(request, folder, Lib.motionConfig.csvThreads, onProgress));
    return { success: true };
  }

  @CatchUtil.success
  static async binExport(requested: MotionSessionDto[]): Promise<SuccessResult> {
    Check.do(Array.isArray(requested) && requested.length > 0, ErrorEnum.INVALID_INPUT);
    const sessions: MotionSessionDto[] = [];
    // Each session is looked up and checked for itself, so one that the user may not read stops
    // the export before a file is named.
    for (const { id } of requested) {
      Check.id(id);
      sessions.push((await ownSession(id, RoleEnum.READER)).toDto());
    }
    // The sessions of one file also share the collar, the sensor and the format.
    Check.do(new Set(sessions.map(({ binFilePath }) => binFilePath)).size === 1, ErrorEnum.INVALID_SESSION_GROUP);
    // `exportSessions` takes its first sector from the first entry and its last from the last one.
    // It copies what lies between as well: sessions at sectors 0 to 49 and 100 to 149 give one
    // file with sectors 0 to 149.
    SortUtil.asc(sessions, 'startSector');

    const path = await Lib.provider.selectSavePath(MotionHardware.getExportName(sessions));
    Check.do(path, ErrorEnum.CANCEL);
    // The export appends to its target, so an existing file would keep its old bytes in front of
    // the new ones.
    Check.do(!FileUtil._exists(path), ErrorEnum.FILE_ALREADY_EXISTS);
    ProgressWindowService.motionExport('bin', () => (MotionHardware.binExportCancel = true));
    const onProgress = ProgressWindowService.whileOpen(showProgress);
    await closeProgressAfter(writeExport(path, () => MotionHardware.exportSessions(sessions, path, onProgress)));
    return { success: true };
  }

  @CatchUtil.success
  @MotionCheck.access
  static async binImport(): Promise<SuccessResult> {
    const paths = await Lib.provider.selectFiles(['bin', 'binv2', 'csv'], 'Select Binary Files');
    Check.do(paths.length > 0, ErrorEnum.CANCEL);
    ProgressWindowService.motionImport();
    ProgressWindowService.progress(1);
    const errors = await closeProgressAfter(importEach(paths));
    // Files that could be imported stay imported even if others failed; the result then fails with
    // one line for each of those.
    Check.do(errors.length === 0, errors.join(',\n'));
    return { success: true };
  }

  @MotionCheck.access
  static async rawSector(file: MotionBinDto, sectorIndex: number): Promise<RawSectorDto> {
    // Only the name is taken from the page's record. The path and the format come from the stored
    // row.
    const bin = await ownFile(file?.name, RoleEnum.READER);
    // Refuses fractions, NaN and negative numbers, which would not point to the start of a sector.
    Check.do(Number.isSafeInteger(sectorIndex) && sectorIndex >= 0, ErrorEnum.INVALID_INPUT);
    return MotionEndpoint.rawSector(bin.toDto(), sectorIndex);
  }

  @MotionCheck.access
  static async getFiles(): Promise<MotionBinDto[]> {
    return (await ownFiles()).map((bin) => ({ ...bin.toDto(), isLocal: true }));
  }

  @CatchUtil.success
  static async deleteFile(name: string): Promise<SuccessResult> {
    const bin = await ownFile(name, RoleEnum.DEVICE_MANAGER);
    Check.do(!heldFiles.has(bin.name), ErrorEnum.ALREADY_IN_USE);
    // The ids have to be read before `deleteByName` removes the file's data, because calibrations
    // are found through their sessions.
    const sessionIds = await SelectQuery.id.byKey(MotionSessionEntity, ['binName', bin.name]);
    await DrQueryService.deleteBySessions(bin.collarId, sessionIds);
    await deleteByName(bin.name, 'deleted by the user');
    return { success: true };
  }

  /** Recordings of the old format do not state their range, so the user can correct the estimate. */
  @CatchUtil.success
  static async writeSensorRange(session: MotionSessionDto): Promise<SuccessResult> {
    const id = session?.id;
    Check.do(id != null, ErrorEnum.INVALID_INPUT);
    const { bin, sensorRange } = await ownSession(id, RoleEnum.DATA_MANAGER);
    // Decided by the stored file and not by the record from the page, which could name another
    // format.
    Check.do(bin.format === 'OLD_FORMAT' && bin.dataType === 'ACC', ErrorEnum.INVALID_INPUT);
    // An unchanged range causes no write.
    if (sensorRange !== session.sensorRange) {
      await UpdateQuery.byId(MotionSessionEntity, { sensorRange: session.sensorRange }, id);
    }
    return { success: true };
  }
}

async function ownFiles(filter?: MotionSessionFilter): Promise<MotionBinEntity[]> {
  // Without a list of collars `includes` is not reached and the `?? true` lets all own collars
  // through. An empty list lets none through.
  const collarIds = (await SelectQuery.share.ownIds('collar')).filter((id) => filter?.collarIds?.includes(id) ?? true);
  const bins = await SelectQuery.byKey(MotionBinEntity, ['collarId', collarIds]);
  // Without a wanted type each file is compared with its own type, which keeps them all.
  return bins.filter(({ dataType }) => dataType === (filter?.dataType ?? dataType));
}

async function ownFile(name: string, role: RoleEnum): Promise<MotionBinEntity> {
  Check.input(name);
  const bin = Check.found(await selectBin(name));
  await Check.role.own('collar', bin.collarId, role);
  return bin;
}

async function ownSession(id: number, role: RoleEnum): Promise<MotionSessionEntity> {
  const session = Check.found(await SelectQuery.oneById(MotionSessionEntity, id));
  // The collar is that of the session's stored file, so a collar number in the request has no
  // influence on the permission.
  await Check.role.own('collar', session.bin.collarId, role);
  return session;
}

async function readableSession({ id = NaN, collarId }: MotionSessionDto, window: Partial<Span>) {
  Check.ids([collarId, id]);
  const session = (await ownSession(id, RoleEnum.READER)).toDto();
  checkWithin(session, window);
  return session;
}

function checkWithin(span: Span, { startDate, endDate }: Partial<Span>): void {
  // A bound that is missing or empty counts as fulfilled, and one that equals the session's own
  // start or end is still inside.
  const isWithin = (!startDate || span.startDate <= startDate) && (!endDate || span.endDate >= endDate);
  Check.do(isWithin, ErrorEnum.INVALID_INPUT);
}

function showProgress(done: number, total: number): void {
  ProgressWindowService.progress(Math.round((100 * done) / total));
}

/** Answers one message for each file that failed. */
async function importEach(paths: string[]): Promise<string[]> {
  // Failures are collected and not thrown, so the files after a bad one still get their turn. They
  // are handled one after another.
  const errors: string[] = [];
  const onProgress = ProgressWindowService.whileOpen(showProgress);
  for (const [index, path] of paths.entries()) {
    // Half a step is reported once the copy is in the folder. With two files the bar goes through
    // 25, 50, 75 and 100.
    await MotionHardware.importFile(path, () => onProgress(index + 0.5, paths.length)).catch((failure: unknown) =>
      errors.push(`Error importing file ${FileUtil.nameFromPath(path)}: ${CatchUtil.errorMessage(failure)}`),
    );
    // Also reached after a failure, so the bar arrives at 100 whatever the outcome.
    onProgress(index + 1, paths.length);
  }
  return errors;
}
