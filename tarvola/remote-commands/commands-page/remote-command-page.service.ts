/*
 * Keeps a page of commands and a total count as two separately loaded values, each pairing its own
 * query signal with a REST call and a fallback for when there is nothing. The two methods then
 * edit what was loaded on the spot, without asking the server again.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import { LoadedValue } from '#web/core/requests/loaded-value';
import {
  type CommandPageQuery,
  type CommandSelection,
  RemoteCommandRestService,
} from '../command/remote-command-rest.service';

/** The page of commands on screen, and how many there are on all pages. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandPageService {
  private readonly rest = inject(RemoteCommandRestService);

  readonly commandPageParams = signal<CommandPageQuery | undefined>(undefined);
  readonly commandPage = new LoadedValue<CommandPageQuery, CustomerCommandDto[]>({
    params: this.commandPageParams,
    load: (query) => this.rest.getCommands(query),
    empty: [],
  });

  readonly commandCountParams = signal<CommandSelection | undefined>(undefined);
  readonly commandCount = new LoadedValue<CommandSelection, number>({
    params: this.commandCountParams,
    load: (query) => this.rest.getCommandsCount(query),
    empty: 0,
  });

  /** What has been loaded since they were sent may hold them already. */
  prepend(commands: readonly CustomerCommandDto[]): void {
    const rows = this.commandPage.value();
    // With rows 5 and 4 on screen, commands 6 and 5 add only 6: the rows become 6, 5, 4 and the
    // count grows by one, not two.
    const added = commands.filter(({ idCommand }) => !rows.some((row) => row.idCommand === idCommand));
    this.commandPage.value.set([...added, ...rows]);
    this.commandCount.value.update((count) => count + added.length);
  }

  markCanceled(idCommand: number): void {
    // The row is replaced by a copy and not mutated, so the signal sees a new value. An id that is
    // not on the page changes no row.
    this.commandPage.value.update((rows) =>
      rows.map((row) => (row.idCommand === idCommand ? { ...row, commandState: 'CANCELED' } : row)),
    );
  }
}
