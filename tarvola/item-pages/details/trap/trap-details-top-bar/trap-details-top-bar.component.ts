/*
 * Condenses a trap into the three facts of its top bar: the event count, the reception and the
 * trigger status. The trap is a required input, so a parent can show this bar only once it has the
 * device.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { TrapDto } from '#common/records/items/device';
import { SideBarButtonsComponent } from '#web/items/widgets/top-bar/side-bar-buttons/side-bar-buttons.component';
import { receptionFact, type TopBarFact } from '#web/items/widgets/top-bar/top-bar-fact';
import { TopBarStripComponent } from '#web/items/widgets/top-bar/top-bar-strip/top-bar-strip.component';
import { TopBarTitleComponent } from '#web/items/widgets/top-bar/top-bar-title/top-bar-title.component';

@Component({
  selector: 'quillmark-trap-details-top-bar',
  imports: [SideBarButtonsComponent, TopBarStripComponent, TopBarTitleComponent],
  templateUrl: './trap-details-top-bar.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapDetailsTopBarComponent {
  readonly trap = input.required<TrapDto>();

  protected readonly facts = computed((): TopBarFact[] => {
    const { trapEventCount, lastReception, lastEventTriggered } = this.trap();
    // A missing trigger status reads "No", just like false. The count is handed over as it is, so
    // 0 stays 0.
    return [
      { header: 'Event Count', value: trapEventCount },
      receptionFact(lastReception),
      { header: 'Triggered', value: lastEventTriggered ? 'Yes' : 'No', tooltip: 'Recently transmitted trigger status' },
    ];
  });
}
