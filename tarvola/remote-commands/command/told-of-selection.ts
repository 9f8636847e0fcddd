import { computed, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, map, withLatestFrom } from 'rxjs';
import type { Lookup, RemoteCommandProvider } from './remote-command-provider';

/**
 * Whether the cloud has told this of the collars that are selected now: until then, the last offers are those of others.
 * A failed request tells nothing. Create it in an injection context.
 */
export function toldOfSelection(
  { selectedCollarIds, selectedCollarIds$ }: Pick<RemoteCommandProvider, 'selectedCollarIds' | 'selectedCollarIds$'>,
  offers$: Lookup<unknown>,
): Signal<boolean> {
  const told$ = offers$.pipe(
    filter((offers) => offers != null),
    // Those that were asked about. The user can have gone on to others at this very moment.
    withLatestFrom(selectedCollarIds$),
  );
  const toldIds = toSignal(told$.pipe(map(([, ids]) => ids)));
  return computed(() => toldIds() === selectedCollarIds());
}
