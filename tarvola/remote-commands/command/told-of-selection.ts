import { computed, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, map } from 'rxjs';
import type { Lookup, RemoteCommandProvider } from './remote-command-provider';

/**
 * Whether the cloud has told this of the collars that are selected now: until then, the last offers are those of others.
 * A failed request tells nothing. Create it in an injection context.
 */
export function toldOfSelection(
  { selectedCollarIds }: Pick<RemoteCommandProvider, 'selectedCollarIds'>,
  offers$: Lookup<unknown>,
): Signal<boolean> {
  const told$ = offers$.pipe(filter((offers) => offers != null));
  const toldIds = toSignal(told$.pipe(map(() => selectedCollarIds())));
  return computed(() => toldIds() === selectedCollarIds());
}
