import { computed, inject, Injectable, signal } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import type { CustomerNewRemoteCommandDto } from '#common/records/schedules/command';
import { cloudReason } from '#web/core/requests/failure-message';
import { RemoteCommandProviderService } from './remote-command-provider';

interface Verdict {
  state: 'loading' | 'valid' | 'error';
  message?: string;
}

/** The host's verdict on the command of each device, and on all of them together. */
@Injectable({ providedIn: 'root' })
export class RemoteCommandValidationService {
  private readonly provider = inject(RemoteCommandProviderService);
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

  /** The device is marked as waiting at once; the verdict is recorded for as long as the caller stays subscribed. */
  validate(command: CustomerNewRemoteCommandDto): Observable<unknown> {
    const record = (verdict: Verdict) =>
      this.verdicts.update((verdicts) => new Map(verdicts).set(command.idDevice, verdict));
    record({ state: 'loading' });
    return this.provider.validateRemoteCommand(command).pipe(
      tap({
        next: () => record({ state: 'valid' }),
        error: (failure: unknown) => record({ state: 'error', message: cloudReason(failure) ?? 'Validation failed' }),
      }),
    );
  }

  reset(): void {
    this.verdicts.set(new Map());
  }
}
