import type { DeviceConnection } from '#common/records/devices/connection';
import { ProgressTitleEnum } from '#desktop/support/enums/progress.enum';
import { ProgressWindowService } from '#desktop/support/progress/progress-window.service';
import { ConvertHardware, type RfCallState } from '../../conversion/convert.hardware';

export interface CallDescription {
  /** What the user enables by removing the magnet. */
  connectingText: string;
  /** What runs once the device has answered. */
  connectedText: string;
  connection?: DeviceConnection;
  /** A long call shows its own progress in the page, so the window gets out of the way. */
  isProgress?: boolean;
}

const connectedDisplayMs = 2000;

/** Another operation's window may have taken its place. */
const isConnectingWindowOpen = () => ProgressWindowService.isOpen(ProgressTitleEnum.RF_CONNECTION);

export function windowText(
  { connectingText, connectedText, connection }: CallDescription,
  status?: RfCallState,
): string {
  const device = connection ? ` from ${connection.deviceType?.name} ${connection.deviceId}` : '';
  switch (status) {
    case 'connected':
      return `Connected! ${connectedText}`;
    case 'continued':
      return `Connected! ${connectedText.replace('started', 'continued')}`;
    case 'retry':
      return `Connection failed. Please remove magnet again${device} to ${connectingText}.`;
    case 'continuing':
      return `Connection lost. Please remove magnet${device} to ${connectingText}.`;
    default:
      return `Remove magnet${device} to ${connectingText}.`;
  }
}

/** Tells the user, during one radio call, when to take the magnet off the device. */
export class MagnetGuide {
  private status?: RfCallState;
  private closeTimer?: NodeJS.Timeout;

  constructor(
    private readonly description: CallDescription,
    private readonly onUserClose: () => unknown,
  ) {}

  readonly onStatus = (reported: string): void => {
    const status = ConvertHardware.rfStatus(reported, this.status);
    if (status === this.status) return;
    this.status = status;
    clearTimeout(this.closeTimer);
    const text = windowText(this.description, status);
    if (status !== 'connected' && status !== 'continued') {
      ProgressWindowService.rfConnection(text, this.onUserClose);
    } else if (isConnectingWindowOpen()) {
      ProgressWindowService.text(text);
      if (this.description.isProgress) this.closeTimer = setTimeout(() => this.close(), connectedDisplayMs);
    }
  };

  close(): void {
    clearTimeout(this.closeTimer);
    if (isConnectingWindowOpen()) ProgressWindowService.silentClose();
  }
}
