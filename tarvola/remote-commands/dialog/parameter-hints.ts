/*
 * Derives three maps keyed by parameter id: warnings, errors and disabled parameters. Warnings
 * follow the edited values, errors follow what the selected collars' types offer, and each
 * parameter with an error is also disabled. Being computed, the maps need no calls to keep them
 * current.
 */
import { computed, inject, untracked } from '@angular/core';
import { ParameterDataService } from '#web/parameters/display/parameter-data.service';
import type { WellKnownParameter } from '#web/parameters/display/well-known-parameters';
import { ParametersIdentifierService } from '../command/parameters-identifier.service';
import { RemoteCommandsService } from '../command/remote-commands.service';

/** What the dialog says beside single parameters. Create it in an injection context. */
export class ParameterHints {
  private readonly builder = inject(RemoteCommandsService);
  private readonly identifiers = inject(ParametersIdentifierService);
  private readonly store = inject(ParameterDataService);

  readonly warningByParameterId = computed(() => {
    const warnings = new Map<string, string>();
    const warn = (name: WellKnownParameter, text: string) => {
      const id = this.identifiers.id(name);
      // A name without an id among the present parameters gets no warning.
      if (id) warnings.set(id, text);
    };

    const beaconPowerId = this.identifiers.id('beaconPower');
    if (beaconPowerId && this.store.isParameterChanged(beaconPowerId)) {
      warn('beaconPower', 'Changing beacon power impacts battery life.');
    }
    const uhfModeId = this.identifiers.id('uhfMode');
    // The last entry for a parameter wins: '0' followed by '1' counts as on. With no entry at all
    // the mode counts as not on, so both time warnings appear.
    const uhfMode = this.store.updatedParameterDataList().findLast(({ parameterId }) => parameterId === uhfModeId);
    if (uhfModeId && uhfMode?.data !== '1') {
      warn('uhfStartTime', 'UHF Mode must be ON to modify Start time.');
      warn('uhfEndTime', 'UHF Mode must be ON to modify End time.');
    }
    return warnings;
  });

  readonly errorByParameterId = computed(() => {
    const errors = new Map<string, string>();
    const offers = this.builder.deviceTypeParameterConfig() ?? [];
    // Only new offers tell something of a collar that was just added.
    const selectedIds = untracked(this.builder.selectedCollarIds);
    for (const { parameterId, availableForDevices } of offers) {
      // With 11, 12 and 13 selected and an offer for 11 and 13, the message names 12. A parameter
      // that suits all of them gets no entry.
      const missing = selectedIds.filter((id) => !availableForDevices.includes(id));
      if (missing.length > 0) errors.set(parameterId, `This parameter is not available for: ${missing.join(', ')}`);
    }
    return errors;
  });

  readonly disabledByParameterId = computed(
    () => new Map([...this.errorByParameterId().keys()].map((id) => [id, true])),
  );
}
