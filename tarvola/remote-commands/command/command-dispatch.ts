import { inject, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { CustomerCommandDto, CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { RemoteCommandRestService } from './remote-command-rest.service';

/** A release is a matter of its drop-off, and leaves what its collar was told as it is. */
const recipientOf = ({ idDevice, deviceCommand }: CustomerNewRemoteCommandDto) =>
  `${idDevice} ${deviceCommand?.data ?? ''}`;

/**
 * Sends the commands of one dialog. A command cannot be called back, so whoever was told the very same last is left out
 * when the user repeats a send of which only a part failed. Create it in an injection context.
 */
export class CommandDispatch {
  private readonly rest = inject(RemoteCommandRestService);
  private readonly snackbar = inject(SnackbarService);
  /** By recipient. After a failure it is not known, because the answer alone may be lost. */
  private readonly lastTaken = signal<ReadonlyMap<string, string | undefined>>(new Map());

  /** The cloud's records of all that it has taken. */
  readonly created = signal<CustomerCommandDto[]>([]);

  constructor(private readonly successNotice: string) {}

  isSent(command: CustomerNewRemoteCommandDto): boolean {
    return this.lastTaken().get(recipientOf(command)) === sortedJson(command);
  }

  /** Sends side by side, waits for every answer, and tells whether all went through. The road shows the failures. */
  async send(commands: readonly CustomerNewRemoteCommandDto[]): Promise<boolean> {
    const unsent = commands.filter((command) => !this.isSent(command));
    const outcomes = await Promise.allSettled(
      unsent.map((command) => firstValueFrom(this.rest.addRemoteCommand(command))),
    );
    for (const [index, outcome] of outcomes.entries()) {
      const command = unsent[index];
      const taken = outcome.status === 'fulfilled' ? sortedJson(command) : undefined;
      this.lastTaken.update((last) => new Map(last).set(recipientOf(command), taken));
      if (outcome.status === 'fulfilled') this.created.update((created) => [...created, outcome.value]);
    }
    const areAllSent = commands.every((command) => this.isSent(command));
    if (areAllSent) this.snackbar.success(this.successNotice);
    return areAllSent;
  }
}
