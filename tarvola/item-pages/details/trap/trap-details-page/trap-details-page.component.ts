/*
 * Fixes the kind of the shared details page to traps and offers the template both the full and the
 * mobile layout. Everything else comes from the base class, so this page keeps no state itself.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { DetailsPage } from '../../details-page';
import { TrapDetailsLayoutMobileComponent } from '../trap-details-layout-mobile/trap-details-layout-mobile.component';
import { TrapDetailsLayoutComponent } from '../trap-details-layout/trap-details-layout.component';

@Component({
  selector: 'quillmark-trap-details-page',
  imports: [TrapDetailsLayoutComponent, TrapDetailsLayoutMobileComponent],
  templateUrl: './trap-details-page.component.html',
  styleUrl: './trap-details-page.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TrapDetailsPageComponent extends DetailsPage {
  constructor() {
    super('trap');
  }
}
