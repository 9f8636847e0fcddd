/*
 * Sends the `command` channels to `CommandApi`, online only. A channel new to the schema joins by
 * itself.
 */
import { tarvolaApi } from '#common/channel/schema';
import { ErrorEnum } from '#common/error.enum';
import { CommandApi } from '#desktop/sync/clients/command.api';
import { HandleHelp } from '../handle.help';

export class CommandHandle {
  static set(): void {
    // `addRemoteCommand` is left out because it passes its own error, `MAYBE_SENT`.
    const others = tarvolaApi.Invoke.command().filter((channel) => channel !== 'addRemoteCommand');
    HandleHelp.cloudOnly('command', others, CommandApi);
    HandleHelp.do('command', 'addRemoteCommand', (command) =>
      HandleHelp.onlineOnly(() => CommandApi.addRemoteCommand(command), ErrorEnum.MAYBE_SENT),
    );
  }
}
