import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { catchError, defer, type Observable, tap, throwIfEmpty } from 'rxjs';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { cloudReason } from '#web/core/requests/failure-message';
import { SnackbarService } from '#web/shared/snackbar/snackbar.service';
import { askingAgain } from './ask-again';
import { RemoteCommandProviderService } from './remote-command-provider';

interface Verdict {
  state: 'loading' | 'valid' | 'error';
  message?: string;
}

/** The host's verdict on the command of each device, and on all of them together. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandValidationService {
  private readonly provider = inject(RemoteCommandProviderService);
  private readonly snackbar = inject(SnackbarService);
  private readonly askAgain = askingAgain();
  private readonly verdicts = signal<ReadonlyMap<number, Verdict>>(new Map());

  readonly state = computed(() => {
    const states = [...this.verdicts().values()].map(({ state }) => state);
    return (['error', 'loading', 'valid'] as const).find((state) => states.includes(state)) ?? 'init';
  });

  /** That of the refused device with the lowest id. */
  readonly errorMessage = computed(
    () =>
      [...this.verdicts()].sort(([first], [second]) => first - second).find(([, { state }]) => state === 'error')?.[1]
        .message,
  );

  constructor() {
    // The notice goes with its verdict: beside a command that was corrected and sent, it would look like a failure.
    effect((onCleanup) => {
      const message = this.errorMessage();
      if (!message) return;
      untracked(() => this.snackbar.error(message));
      onCleanup(() => this.snackbar.withdraw(message));
    });
  }

  /**
   * The device is marked as waiting at once; the verdict is recorded for as long as the caller stays subscribed. It
   * fails once asking again is of no use.
   */
  validate(command: CustomerNewRemoteCommandDto): Observable<unknown> {
    const record = (verdict: Verdict) =>
      this.verdicts.update((verdicts) => new Map(verdicts).set(command.idDevice, verdict));
    record({ state: 'loading' });
    return defer(() => this.provider.validateRemoteCommand(command)).pipe(
      tap({
        next: () => record({ state: 'valid' }),
        error: (failure: unknown) => record({ state: 'error', message: cloudReason(failure) }),
      }),
      catchError((failure, request) => this.askAgain(failure, request).pipe(throwIfEmpty(() => failure))),
    );
  }

  reset(): void {
    this.verdicts.set(new Map());
  }
}
