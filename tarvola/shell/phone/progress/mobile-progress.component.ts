/*
 * Displays the state that `MobileProgressService` keeps and holds none of its own.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { MobileScreenComponent } from '../screen/mobile-screen.component';
import { MobileProgressService } from './mobile-progress.service';

@Component({
  selector: 'quillmark-mobile-progress',
  imports: [MatButtonModule, MatProgressBarModule, MobileScreenComponent],
  templateUrl: './mobile-progress.component.html',
  styleUrl: './mobile-progress.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MobileProgressComponent {
  /**
   * This is the one instance of the whole application, so events that it has applied before the
   * component is created already show.
   */
  protected readonly state = inject(MobileProgressService);
}
