import type { DriverResult } from '../contract/driver-result';
import type { DownloadProgress, Progress } from '../contract/records';
import { AccessCall, type DeviceAccess, runChain } from './device-access';
import { Events, type Subscribe } from './events';
import { JSONConvert } from './json-convert';

/** A driver call that reports its progress. Setting a handler answers the call to run. */
export class StreamAccess extends AccessCall {
  /** The latest progress. */
  state?: Progress;

  constructor(readonly access: DeviceAccess) {
    super();
    AccessCall.Init(this, access.callID, access.cancel);
    access.doBefore(() => runChain(this.beforeExecute));
    access.doAfter(() => runChain(this.afterExecute));
  }

  subscribeProgress<Report extends Progress>(
    subscribe: Subscribe<Report>,
    handler: (progress: Report) => void,
  ): DeviceAccess {
    const unsubscribe = subscribe(this.access, (progress) => {
      this.state = progress;
      handler(progress);
    });
    this.doAfter(unsubscribe);
    return this.access;
  }
}

/** `Chunk` is what the JSON text of a progress record holds, or `Uint8Array` in byte mode. */
export class DownloadAccess<Chunk> extends StreamAccess {
  constructor(
    access: DeviceAccess,
    readonly byteArray = false,
  ) {
    super(access);
  }

  setDownloadHandler(handler: (progress: DownloadProgress<Chunk>) => void): DeviceAccess {
    return this.subscribeProgress(Events.subscribeDataDownload, ({ data, ...progress }) => {
      const chunk = JSONConvert.identity<Chunk>(this.byteArray ? JSONConvert.byteArray(data) : data);
      handler({ ...progress, data: chunk });
    });
  }
}

export class UploadAccess extends StreamAccess {
  setProgressHandler(handler: (progress: Progress) => void): DeviceAccess {
    return this.subscribeProgress(Events.subscribeDataUpload, handler);
  }

  call(): Promise<DriverResult> {
    return this.setProgressHandler(() => undefined).call();
  }
}
