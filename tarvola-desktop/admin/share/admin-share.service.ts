/*
 * Talks to the share server over HTTP to list, send, fetch and delete motion files and to exchange
 * calibrations. Short requests go straight through the shared request helpers. Transfers that the
 * server finishes on its own are followed by polling a status path until it reports an end, an
 * error or the caller cancels. Files are streamed from and to the motion folder, with progress
 * given as a percentage that reaches 100 only at the end of an upload.
 */
import { createReadStream } from 'node:fs';
import { rename } from 'node:fs/promises';
import { fetch } from 'undici';
import { ErrorEnum } from '#common/error.enum';
import type { DrCalibrationDto, DrRefineStepDto } from '#common/records/motion/calibration';
import type { MotionSessionDto, MotionSessionFilter } from '#common/records/motion/motion-file';
import { Check } from '#desktop/database/checks/check';
import { MotionFileUtil } from '#desktop/motion/store/files/motion-file.util';
import { FileUtil } from '#desktop/support/file.util';
import { LogUtil } from '#desktop/support/log.util';
import { TimeUtil } from '#desktop/support/time.util';
import type { CalibrationQuery, SharedBinDto, SharepointFileDto, TransferStatus } from './share-records';
import { baseUrl, nameSegment, shareFetch, shareJson } from './share-request';

type OnProgress = (percent: number) => void;

const pollIntervalMs = 1000;
/** The rest is the server's processing. */
const percentWhenSent = 98;

/** The client of the server on which the maker keeps motion files and calibrations. Only the administration tool uses it. */
export class AdminShareService {
  /**
   * The server's list is marked as shared here, so callers can tell these files from others.
   */
  static async getFiles(): Promise<SharedBinDto[]> {
    return (await shareJson<SharedBinDto[]>('files')).map((file) => ({ ...file, isShared: true }));
  }

  static getSessions(filter: MotionSessionFilter = {}): Promise<MotionSessionDto[]> {
    return shareJson('sessions', { body: filter });
  }

  /**
   * The server filters the sessions, but the files are filtered here. A caller that already has
   * the file list can pass it to save a request. An empty collarIds restricts nothing.
   */
  static async getData(filter: MotionSessionFilter = {}, knownFiles?: SharedBinDto[]) {
    const { collarIds, dataType } = filter;
    const [sessions, files] = await Promise.all([
      AdminShareService.getSessions(filter),
      knownFiles ?? AdminShareService.getFiles(),
    ]);
    const bins = files.filter(
      (file) => (!collarIds?.length || collarIds.includes(file.collarId)) && (!dataType || file.dataType === dataType),
    );
    return { sessions, bins };
  }

  static async uploadBin(name: string, onProgress?: OnProgress, signal?: AbortSignal): Promise<void> {
    // Built before the probe, because the probe would swallow an error about the name.
    const path = `file/${nameSegment(name)}?async=true`;
    // A file that the server is still processing is not sent again; the call then only waits for
    // that processing to end.
    const isProcessing = (await AdminShareService.probeUploadStatus(name, signal))?.status === 'PROCESSING';
    // The probe turns a cancelled request into undefined, so without this check a cancelled upload
    // would go on to send the file.
    Check.do(!signal?.aborted, ErrorEnum.CANCEL);
    if (isProcessing) LogUtil.do(`[AdminShare] ${name} is already processing on server, waiting for completion...`);
    const response = isProcessing ? undefined : await sendFile(path, name, onProgress, signal);
    // A JSON answer means that the server goes on processing after the transfer, so its status has
    // to be followed. Any other answer ends the upload here.
    if (isProcessing || response?.headers.get('content-type')?.includes('application/json')) {
      onProgress?.(99);
      await AdminShareService.waitForUploadProcessing(name, signal);
    }
    onProgress?.(100);
  }

  /**
   * Gives undefined for a failed request, an error status or a body that is not JSON, so uploadBin
   * then sends the file as if nothing were known of it.
   */
  static async probeUploadStatus(name: string, signal?: AbortSignal): Promise<TransferStatus | undefined> {
    try {
      const response = await fetch(`${await baseUrl()}file/status/${nameSegment(name)}`, { signal });
      // Read even for an error status, since undici can reuse the connection only after the body
      // is consumed.
      const text = await response.text();
      return response.ok ? JSON.parse(text) : undefined;
    } catch {
      return undefined;
    }
  }

  static async waitForUploadProcessing(name: string, signal?: AbortSignal): Promise<void> {
    for await (const { status, error } of statuses(`file/status/${nameSegment(name)}`, signal)) {
      if (status === 'COMPLETED') return;
      // Any status other than PROCESSING or COMPLETED ends the wait with the server's error text
      // or, if that is missing or empty, with the general one.
      Check.do(status === 'PROCESSING', error || `Upload processing failed for ${name}`);
    }
  }

  static async downloadBin(name: string, onProgress?: OnProgress, signal?: AbortSignal): Promise<void> {
    const response = await shareFetch(`file/${nameSegment(name)}`, { signal });
    // The file name in the header tells whether the content is compressed: "a.bin.zst" is unpacked
    // while it is written. Without the header it is stored as received.
    const isCompressed = response.headers.get('content-disposition')?.includes('.zst') ?? false;
    // A download that breaks off must not take an earlier file of this name with it.
    const partial = MotionFileUtil.path(`${name}.part`);
    await FileUtil.downloadStreamToFile(response, partial, isCompressed, onProgress, signal);
    // Reached only after the whole stream has been written; the rename then replaces an earlier
    // file in one step.
    await rename(partial, MotionFileUtil.path(name));
  }

  static async deleteBin(name: string): Promise<void> {
    await shareFetch(`file/${nameSegment(name)}`, { method: 'DELETE' });
  }

  static getSharepointFiles(): Promise<SharepointFileDto[]> {
    return shareJson('sharepoint/files');
  }

  /** Has the server copy a file that it already holds. */
  static async uploadSharepointBin(name: string, onProgress?: OnProgress, signal?: AbortSignal): Promise<void> {
    const segment = nameSegment(name);
    onProgress?.(1);
    await shareFetch(`sharepoint/upload/${segment}`, { method: 'POST', signal });
    // Unlike the upload of a file, only FAILED is an error here, so a status such as QUEUED or
    // COPYING keeps the loop going.
    for await (const { status, percent = 0, error } of statuses(`sharepoint/status/${segment}`, signal)) {
      // Held at 99 because the server can report 100 percent before the status is COMPLETED. A
      // missing percent counts as 0 and is not reported.
      if (percent > 0) onProgress?.(Math.min(99, percent));
      if (status === 'COMPLETED') return onProgress?.(100);
      Check.do(status !== 'FAILED', error || `SharePoint upload failed for ${name}`);
    }
  }

  static async deleteSharepointBin(name: string): Promise<void> {
    await shareFetch(`sharepoint/file/${nameSegment(name)}`, { method: 'DELETE' });
  }

  static async addDrCalibration(calibrations: DrCalibrationDto[]): Promise<void> {
    await shareFetch('addDrCalibration', { body: calibrations });
  }

  static async refineDrCalibration(postRefineStep?: DrRefineStepDto, calibrationUpdate?: DrCalibrationDto) {
    await shareFetch('refineDrCalibration', { body: { postRefineStep, calibrationUpdate } });
  }

  static getCalibrations(query?: CalibrationQuery): Promise<DrCalibrationDto[]> {
    // Ids that are 0 or missing are left out: collarId 5 with accSessionId 0 asks for
    // "calibration?collarId=5".
    const given = (['collarId', 'accSessionId', 'magSessionId'] as const).filter((key) => query?.[key]);
    const parameters = new URLSearchParams(given.map((key): [string, string] => [key, String(query?.[key])]));
    return shareJson(query ? `calibration?${parameters}` : 'calibration');
  }

  static getCalibrationById(id: number | string): Promise<DrCalibrationDto | undefined> {
    return shareJson(`calibration?id=${encodeURIComponent(id)}`);
  }

  static async deleteDrCalibration(collarId: number, accSessionId: number, magSessionId: number): Promise<void> {
    await shareFetch('deleteDrCalibration', { body: { collarId, accSessionId, magSessionId } });
  }
}

/**
 * Streams the file as the request body, so it is not held in memory as a whole. Progress follows
 * what the request has read from the generator, not what the server has confirmed.
 */
async function sendFile(path: string, name: string, onProgress?: OnProgress, signal?: AbortSignal) {
  const size = MotionFileUtil.size(name);

  // The file is open only while the request reads from here.
  async function* chunks(): AsyncGenerator<Uint8Array> {
    let sent = 0;
    let reported = 0;
    for await (const chunk of createReadStream(MotionFileUtil.path(name), { signal: ended.signal })) {
      sent += chunk.length;
      // The limit holds even if the file grows after its size was taken.
      const percent = Math.min(percentWhenSent, Math.round((sent / size) * percentWhenSent));
      // Small pieces often round to the same percentage, which is then reported only once.
      if (percent !== reported) onProgress?.((reported = percent));
      yield chunk;
    }
  }

  // Declared after the generator that uses it, which works because the generator's body does not
  // run until the request first reads from it.
  const ended = new AbortController();
  const headers = { 'Content-Type': 'application/octet-stream', 'Content-Length': String(size) };
  Check.do(MotionFileUtil.exists(name), ErrorEnum.NOT_FOUND);
  if (size > 0) onProgress?.(0);
  // A request that fails or is cancelled may leave the generator waiting in the middle of the
  // file; the abort then closes the read stream.
  return shareFetch(path, { stream: chunks(), headers, signal }).finally(() => ended.abort());
}

/** The status of a transfer, once a second, until the caller leaves the loop or cancels. */
async function* statuses(path: string, signal?: AbortSignal): AsyncGenerator<TransferStatus> {
  while (!signal?.aborted) {
    // The wait comes before the first request too, and it does not react to the signal, so a
    // cancellation during it takes effect when the interval is over.
    await TimeUtil.wait(pollIntervalMs);
    if (!signal?.aborted) yield await shareJson<TransferStatus>(path, { signal });
  }
  // Reached only by cancelling. A caller that leaves its loop ends the generator at the yield
  // instead.
  throw ErrorEnum.CANCEL;
}
