import { computed, inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { findParameter, type WellKnownParameter } from '#web/parameters/display/well-known-parameters';
import { RemoteCommandProviderService } from './remote-command-provider';

/** Finds well-known parameters in the provider's catalogue. A page with a provider of its own provides this too. */
@Injectable({ providedIn: 'root' })
export class ParametersIdentifierService {
  private readonly parameters = toSignal(inject(RemoteCommandProviderService).parameters$);

  readonly presetPatternParameter = computed(() => findParameter(this.parameters(), 'presetPattern'));

  /** Follows the catalogue when it is read in a reactive context. */
  id(name: WellKnownParameter): string | undefined {
    return findParameter(this.parameters(), name)?.id;
  }
}
