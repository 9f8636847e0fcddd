/*
 * Shows the application's details in a card. The template reads them from the injected service, so
 * the component keeps no state of its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { AppInfoService } from '#web/core/services/app-info.service';
import { CardComponent } from '#web/shared/components/card/card.component';

@Component({
  selector: 'quillmark-about-tarvola',
  imports: [CardComponent],
  templateUrl: './about-tarvola.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AboutTarvolaComponent {
  protected readonly appInfo = inject(AppInfoService);
}
