/*
 * Builds the labelled rows of a trap, with more of them on a narrow window than on a wide one. The
 * rows are computed from the trap and the window state together, so they follow a change of
 * either.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';
import type { TrapDto } from '#common/records/items/device';
import { MobileService } from '#web/core/services/mobile.service';
import { ItemService } from '#web/items/item/item.service';
import { always } from '#web/items/widgets/detail-texts';
import { DetailsRowsComponent } from '#web/items/widgets/details-rows/details-rows.component';
import { presentRows } from '#web/shared/components/device-specs/spec-row';
import { Translator } from '#web/shared/format/translator';

@Component({
  selector: 'quillmark-trap-details',
  imports: [DetailsRowsComponent, MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './trap-details.component.html',
  styleUrl: './trap-details.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapDetailsComponent {
  /**
   * Optional, as this component can be drawn before the trap has been read.
   */
  readonly trap = input<TrapDto>();

  protected readonly itemService = inject(ItemService);
  private readonly isNarrow = inject(MobileService).isOn;

  /** A wide window has the top bar and the specifications for the rest. */
  protected readonly rows = computed(() => {
    // An empty object stands in for a missing trap, so each field below reads as undefined instead
    // of throwing.
    const trap: Partial<TrapDto> = this.trap() ?? {};
    const isNarrow = this.isNarrow();
    // On a wide window five of the seven entries are false instead of a text, which leaves the
    // notes and the description. Both of these are trimmed with a limit of 40.
    return presentRows({
      'Trap ID': isNarrow && trap.id,
      'Trap Name': isNarrow && always(trap.name),
      'Com ID': isNarrow && always(trap.comId),
      'Com Type': isNarrow && always(Translator.comType(trap.comType)),
      'Personal Notes': always(Translator.trimString(trap.label, 40)),
      Description: always(Translator.trimString(trap.description, 40)),
      'Last Reception [UTC]': isNarrow && Translator.utcDate(trap.lastReception),
    });
  });
}
