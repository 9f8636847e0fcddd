import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { CardComponent } from '#web/shared/components/card/card.component';
import { AppInfoService } from '../../services/app-info.service';

@Component({
  selector: 'quillmark-about-tarvola',
  imports: [CardComponent],
  templateUrl: './about-tarvola.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AboutTarvolaComponent {
  protected readonly appInfo = inject(AppInfoService);
}
