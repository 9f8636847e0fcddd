import { BleCommandHardware } from './ble-command.hardware';
import { BleParseCommandHardware } from './ble-parse-command.hardware';

/** The codec of the frames in which the shell itself can talk to a device on the own adapter. */
export class CommandHardware {
  static readonly ble = BleCommandHardware;
  static readonly bleParse = BleParseCommandHardware;
}
