import { ErrorEnum } from '#common/error.enum';
import type { ParameterDataEntry } from '#common/records/catalogue/parameter';
import type { DeviceConnection } from '#common/records/devices/connection';
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { CatchUtil } from '#desktop/support/catch.util';
import type { ConnectionConfig } from '#desktop/support/config/config';
import { ConvertHardware } from '../../conversion/convert.hardware';
import type { DeviceIdentity } from '../../device-identity';
import type { CallHandle, FlashProgressHandler, StatusHandler } from '../../driver-call';
import type { DataCallOptions, DownloadHandle } from '../../facade/read-service.hardware';
import { ServiceHardware } from '../../service.hardware';
import { AbstractConnection, notify } from './abstract.connection';
import type { FirmwareImage } from './link-manager';
import { MagnetGuide, type CallDescription } from './magnet-guide';
import { Sticks } from './sticks';

type Start<Result> = (onStatus: StatusHandler) => CallHandle<Result> | Promise<CallHandle<Result>>;

const ongoing = { write: 'Writing', reset: 'Resetting' };

/** The devices reached by radio through an RF stick, which listens for them whenever no call needs it. */
export class RFConnection extends AbstractConnection {
  static readonly managerName = 'RFConnection';
  static override connections: DeviceConnection[] = [];
  static override isBlocked = false;
  protected static override stops = 0;

  private static listening?: CallHandle<unknown>;
  private static connecting?: Promise<void>;
  /** What cancels the calls that are under way. */
  private static readonly calls = new Set<() => Promise<void>>();

  static set({ timeout }: ConnectionConfig['rf']): void {
    ServiceHardware.rfSetTimeout(timeout);
    this.unset();
    this.startListen();
  }

  static override unset(): void {
    super.unset();
    void this.stopListen();
    // A call may still wait for its device.
    for (const cancel of this.calls) void cancel();
  }

  static onStickConnect(): void {
    this.startListen();
  }

  static onStickDisconnect(): void {
    this.listening = undefined;
    for (const connection of this.connections) notify('onDeviceDisconnect', connection);
    this.unset();
  }

  static startListen(): void {
    const stickId = Sticks.rf.at(0);
    if (this.listening || stickId === undefined) return;
    this.listening = ServiceHardware.rfListenCall(stickId, (device) => {
      this.onDeviceHeard(device).catch(CatchUtil.log('RFConnection.onDeviceHeard'));
    });
    // Listening only ever ends in a failure, as a rule by being cancelled.
    this.listening.result.catch(CatchUtil.ignore());
  }

  static async stopListen(): Promise<void> {
    const { listening } = this;
    this.listening = undefined;
    await listening?.cancel();
  }

  static async onDeviceHeard(device: DeviceIdentity): Promise<void> {
    if (this.isIn(device)) return;
    const wasStopped = this.watchStop();
    const connection = await ConvertHardware.notLoadedConnection(device);
    if (!wasStopped() && !this.isIn(device)) this.announce('onDeviceConnect', connection);
  }

  static handleConnect(connection: DeviceConnection): void {
    this.announce(this.isIn(connection) ? 'onDeviceReload' : 'onDeviceConnect', connection);
  }

  /** Connects to whichever device wakes up first. Who asks meanwhile waits for the same one. */
  static async connectDevice(): Promise<void> {
    // A second call would wait behind the first one's window, and outlive it.
    if (this.isBlocked) throw `${this.managerName} ${ErrorEnum.ALREADY_IN_USE}`;
    await (this.connecting ??= this.connect('connect device').finally(() => (this.connecting = undefined)));
  }

  static loadDevice(connection: DeviceConnection): Promise<void> {
    return this.connect('load device', connection);
  }

  static reloadDevice(connection: DeviceConnection, disconnectOnCancel = false): Promise<void> {
    return this.connect('reload device', connection).catch(this.catchDisconnect(connection, disconnectOnCancel));
  }

  static deleteData(): Promise<never> {
    return Promise.reject('data cannot be deleted over the radio link');
  }

  static writeParameter(connection: DeviceConnection, values: ParameterDataEntry[]) {
    return this.configure(connection, 'write', 'parameter', (onStatus) =>
      ServiceHardware.write.parameterCall(connection, values, onStatus),
    );
  }

  static resetParameter(connection: DeviceConnection) {
    return this.configure(connection, 'reset', 'parameter', (onStatus) =>
      ServiceHardware.reset.parameterCall(connection, onStatus),
    );
  }

  static writeSchedule(connection: DeviceConnection, schedule: ScheduleDto) {
    return this.configure(connection, 'write', 'schedule', (onStatus) =>
      ServiceHardware.write.scheduleCall(connection, schedule, onStatus),
    );
  }

  static resetSchedule(connection: DeviceConnection, scheduleType: ScheduleType) {
    return this.configure(connection, 'reset', 'schedule', (onStatus) =>
      ServiceHardware.reset.scheduleCall(connection, scheduleType, onStatus),
    );
  }

  static writeVirtualFence(connection: DeviceConnection, rules: VirtualFenceConstructionRuleDto[]) {
    return this.configure(connection, 'write', 'virtual fence', (onStatus) =>
      ServiceHardware.write.virtualFenceCall(connection, rules, onStatus),
    );
  }

  static resetVirtualFence(connection: DeviceConnection) {
    return this.configure(connection, 'reset', 'virtual fence', (onStatus) =>
      ServiceHardware.reset.virtualFenceCall(connection, onStatus),
    );
  }

  static readData(options: DataCallOptions): Promise<DownloadHandle> {
    const data = `${options.dataType.toLowerCase()} data`;
    const texts = { connectingText: `download ${data}`, connectedText: `Download ${data} started.` };
    return this.doCall({ ...texts, connection: options.connection, isProgress: true }, (onStatus) =>
      ServiceHardware.read.dataCall({ ...options, onStatus }),
    );
  }

  static updateFirmware(connection: DeviceConnection, image: FirmwareImage, onProgress: FlashProgressHandler) {
    const texts = { connectingText: 'update firmware', connectedText: 'Firmware update started.' };
    return this.doCall({ ...texts, connection, isProgress: true }, (onStatus) =>
      ServiceHardware.write.firmwareCall(connection, image, onProgress, onStatus),
    );
  }

  /** Takes the stick away from listening for one call, and gives it back however the call ends. */
  static async doCall<Result>(description: CallDescription, start: Start<Result>): Promise<CallHandle<Result>> {
    await this.stopListen();
    const cancelCall = (): Promise<void> => started.then(({ cancel }) => cancel(), CatchUtil.ignore());
    this.calls.add(cancelCall);
    const guide = new MagnetGuide(description, cancelCall);
    const finish = () => {
      this.calls.delete(cancelCall);
      guide.close();
      this.startListen();
    };
    const started = Promise.try(start, guide.onStatus);
    try {
      const { result, cancel } = await started;
      return { result: result.finally(finish), cancel };
    } catch (failure) {
      finish();
      throw failure;
    }
  }

  /** It could be read only with its magnet. */
  protected static override onDoubt(connection: DeviceConnection, isUnanswered: boolean): void {
    if (isUnanswered) this.disconnectDevice(connection);
  }

  private static async connect(connectingText: string, connection?: DeviceConnection): Promise<void> {
    const wasStopped = this.watchStop();
    const call = await this.doCall({ connectingText, connectedText: 'Reading parameter...', connection }, (onStatus) =>
      ServiceHardware.rfConnectDeviceCall(connection?.deviceId, onStatus),
    );
    const read = await call.result;
    if (!wasStopped()) this.handleConnect(read);
  }

  private static async configure<Result>(
    connection: DeviceConnection,
    verb: keyof typeof ongoing,
    subject: string,
    start: Start<Result>,
  ): Promise<Result> {
    const texts = { connectingText: `${verb} ${subject}`, connectedText: `${ongoing[verb]} ${subject}...` };
    let isReached = false;
    const { result } = await this.doCall({ ...texts, connection }, (onStatus) =>
      start((status) => {
        isReached ||= status === 'Connected';
        onStatus(status);
      }),
    );
    return result.catch((failure: unknown) => {
      if (isReached) return this.catchChange(connection)(failure);
      throw failure;
    });
  }
}
