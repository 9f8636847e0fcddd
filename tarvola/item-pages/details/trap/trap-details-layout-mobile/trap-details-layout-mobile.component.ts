/*
 * Resolves a trap id to the cached device for a layout with tabs. The signal follows a changed id
 * as well as changes of the cache, and it is undefined while the cache lacks the trap, so the
 * template must cope with that.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { UsersDetailsComponent } from '#web/items/widgets/users-details/users-details.component';
import { injectShownDevice } from '../../shown-item';
import { TrapDetailsComponent } from '../trap-details/trap-details.component';

@Component({
  selector: 'quillmark-trap-details-layout-mobile',
  imports: [MatTabsModule, TrapDetailsComponent, UsersDetailsComponent],
  templateUrl: './trap-details-layout-mobile.component.html',
  styleUrl: './trap-details-layout-mobile.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapDetailsLayoutMobileComponent {
  readonly trapId = input.required<number>();

  protected readonly trap = injectShownDevice('trap', this.trapId);
}
