import { computed, inject, signal } from '@angular/core';
import { filter, map, merge, type Observable, switchMap, tap } from 'rxjs';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { allSettled } from '#web/core/requests/all-settled';
import { sortedJson } from '#web/shared/schedules/schedule-helper';
import { DropOffCommandService } from '../command/drop-off/drop-off-command.service';
import { RemoteCommandProviderService } from '../command/remote-command-provider';
import { RemoteCommandValidationService } from '../command/remote-command-validation.service';
import { RemoteCommandsService } from '../command/remote-commands.service';
import { toldOfSelection } from '../command/told-of-selection';

/** Keeps the cloud's verdict in step with what one dialog would send. Create it in an injection context. */
export class CommandValidation {
  private readonly builder = inject(RemoteCommandsService);
  private readonly dropOffs = inject(DropOffCommandService);
  private readonly service = inject(RemoteCommandValidationService);
  private readonly provider = inject(RemoteCommandProviderService);

  private readonly present = computed(() => sortedJson(this.builder.commands()));
  private readonly isTold = [this.provider.remoteSchedules$, this.provider.remoteParameters$].map((offers$) =>
    toldOfSelection(this.provider, offers$),
  );
  private readonly lastPass = signal<{ commands?: string; isAccepted?: boolean }>({});

  /** A verdict counts only for the very commands that it was given on. */
  readonly state = computed(() => {
    const { commands, isAccepted } = this.lastPass();
    if (this.builder.commands().length === 0) return this.service.state() === 'error' ? 'error' : 'init';
    if (commands !== this.present()) return 'loading';
    // What a further collar does not take is removed from the commands once the cloud has told so.
    if (this.isTold.some((isTold) => !isTold())) return 'loading';
    if (isAccepted === undefined) return this.service.state() === 'error' ? 'error' : 'loading';
    return isAccepted ? 'valid' : 'error';
  });
  readonly errorMessage = computed(() => this.service.errorMessage() ?? 'Validation failed');

  /**
   * Validates for as long as it is subscribed: the commands, and the releases whenever the user has changed their rows. A
   * new pass drops the pending answers of the one before.
   */
  run(): Observable<unknown> {
    const passes = this.builder.validator$.pipe(
      // A failure may have been the connection's, or that of a release.
      filter(() => this.present() !== this.lastPass().commands || this.state() === 'error'),
      map(() => []),
    );
    const releases = this.dropOffs.updatedDropOffData$.pipe(map(() => this.dropOffs.releasesToValidate()));
    return merge(passes, releases).pipe(switchMap((wanted) => this.validate(wanted)));
  }

  reset(): void {
    this.service.reset();
  }

  private validate(releases: CustomerNewRemoteCommandDto[]): Observable<unknown> {
    const commands = this.present();
    this.reset();
    this.lastPass.set({ commands });
    const asked = [...this.builder.generateCommand(), ...releases];
    return allSettled(asked.map((command) => this.service.validate(command))).pipe(
      tap((isAccepted) => this.lastPass.set({ commands, isAccepted })),
    );
  }
}
