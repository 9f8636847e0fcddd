/*
 * Resolves a collar id to the collar shown and derives from its role what the user may do, for the
 * layouts that extend this class.
 */
import { computed, Directive, inject, input } from '@angular/core';
import { ItemEntityServices } from '#web/items/cache/item-entity-services';
import { MovebankService } from '#web/items/movebank/movebank.service';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import { injectShownDevice } from '../shown-item';

/** What the two layouts of a collar share. */
@Directive()
export abstract class CollarLayout {
  readonly collarId = input.required<number>();

  protected readonly cache = inject(ItemEntityServices);
  protected readonly movebank = inject(MovebankService);
  /**
   * Takes the signal, not its value: a required input cannot be read yet while fields are being
   * initialized.
   */
  protected readonly collar = injectShownDevice('collar', this.collarId);
  protected readonly isAtLeastDataManager = computed(() => isAtLeastDataManager(this.collar()?.role));
}
