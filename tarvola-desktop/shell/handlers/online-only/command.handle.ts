import { tarvolaApi } from '#common/channel/schema';
import { CommandApi } from '#desktop/sync/clients/command.api';
import { HandleHelp } from '../handle.help';

export class CommandHandle {
  static set(): void {
    HandleHelp.cloudOnly('command', tarvolaApi.Invoke.command(), CommandApi);
  }
}
