import type {
  DeviceRecord,
  DeviceReference,
  DownloadProgress,
  DriverDataType,
} from '#desktop/hardwareInterop/contract/records';
import { CatchUtil } from '#desktop/support/catch.util';
import { errorMessage } from '#desktop/support/failures/failure-text';
import { TimeUtil } from '#desktop/support/time.util';
import { ConvertHardware } from '../conversion/convert.hardware';
import type { DownloadProgressHandler, DriverCall } from '../driver-call';

export interface DownloadArguments<Chunk> {
  _device: DeviceReference;
  _dataType: DriverDataType;
  /** Stores one chunk. Answers how many of its records were left out because they lie in the future, if any do. */
  onData(chunk: Chunk): Promise<number | void>;
  onProgress?: DownloadProgressHandler;
  /** For a download from a terminal, the collar whose data it holds. */
  collarId?: number;
}

export interface MotionDownloadArguments extends DownloadArguments<Uint8Array> {
  startBlock?: number;
  blockAmount?: number;
}

/**
 * How a finished transfer has fared. It belongs to the download and not to the device, because a collar and a terminal
 * that holds the same collar's data can be read at the same time.
 */
export interface DownloadOutcome {
  /** Names every chunk that could not be stored, and says how many records were left out. */
  handleError?: string;
}

const aheadText = (count: number) =>
  `${count === 1 ? '1 record lies in the future and was' : `${count} records lie in the future and were`} left out. ` +
  'Check the clock of this computer, and download again before you delete the data.';

type CreateCall<Chunk> = (handler: (progress: DownloadProgress<Chunk>) => void) => DriverCall;

/** The bookkeeping of one download: its running stores, their failures and the time that is left. */
class Download<Chunk> {
  private readonly startTime = TimeUtil.now();
  private readonly failures: string[] = [];
  private ahead = 0;
  private stores: Promise<unknown> = Promise.resolve();

  constructor(private readonly request: DownloadArguments<Chunk>) {}

  get hasFailed(): boolean {
    return this.failures.length > 0;
  }

  /** Settles when every task so far has ended. */
  get idle(): Promise<unknown> {
    return this.stores;
  }

  track(task: Promise<void>): void {
    this.stores = Promise.all([this.stores, task.catch(CatchUtil.log('download progress'))]);
  }

  async store(chunk: Chunk): Promise<void> {
    const { onData, _dataType, _device, collarId = _device.deviceContext.deviceID } = this.request;
    try {
      const ahead = await onData(chunk);
      this.ahead += ahead ?? 0;
    } catch (failure) {
      const name = failure instanceof Error ? failure.name : 'Error';
      this.failures.push(`${_dataType} data handler of device ${collarId}: ${name}: ${errorMessage(failure)}`);
    }
  }

  report(percent: number, amount: number, percentOfThisDownload = percent): void {
    const secondsLeft = Math.round(TimeUtil.left(this.startTime, percentOfThisDownload) / 1000);
    this.request.onProgress?.(percent, amount, secondsLeft);
  }

  /** The transfer, prolonged until all that it has brought is stored. */
  around(transfer: DriverCall, waitsAfterFailure = false): DriverCall<DownloadOutcome> {
    return {
      call: async () => {
        const { failed, error } = await transfer.call();
        if (!failed || waitsAfterFailure) await this.idle;
        if (failed) return { failed, error };
        const leftOut = this.ahead > 0 ? [aheadText(this.ahead)] : [];
        return { failed, error, data: { handleError: [...this.failures, ...leftOut].join(', ') || undefined } };
      },
      cancel: () => transfer.cancel(),
      subscribeDeviceStatus: (handler) => transfer.subscribeDeviceStatus(handler),
    };
  }
}

/** Chunks are stored side by side; their progress is reported in the order in which they arrived. */
export function downloadRecords(request: DownloadArguments<DeviceRecord[]>, createCall: CreateCall<DeviceRecord[]>) {
  const download = new Download(request);
  const reports: { percent: number; amount: number }[] = [];
  const reportOldest = () => {
    const report = reports.shift();
    if (report) download.report(report.percent, report.amount);
  };
  const transfer = createCall((progress) => {
    const records = progress.data ?? [];
    reports.push({ percent: Math.min(ConvertHardware.progress(progress), 100), amount: records.length });
    download.track(download.store(records).then(reportOldest));
  });
  return download.around(transfer);
}

/**
 * A block's place in the file is its only address. So blocks are stored one after the other, none is stored after one
 * has failed, and even a broken transfer ends only when the file has stopped growing.
 */
export function downloadBlocks(request: MotionDownloadArguments, createCall: CreateCall<Uint8Array>) {
  const download = new Download(request);
  const { startBlock, blockAmount } = request;
  const storeInTurn = async (progress: DownloadProgress<Uint8Array>) => {
    await download.idle;
    if (!download.hasFailed) await download.store(progress.data);
    const { percent, relativePercent } = ConvertHardware.motionProgress(progress, startBlock, blockAmount);
    download.report(percent, progress.data.length, relativePercent);
  };
  const transfer = createCall((progress) => download.track(storeInTurn(progress)));
  return download.around(transfer, true);
}
