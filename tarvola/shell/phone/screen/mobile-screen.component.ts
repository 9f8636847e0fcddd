import { ChangeDetectionStrategy, Component } from '@angular/core';
import { MatIconModule } from '@angular/material/icon';

/** Covers the phone's screen with a backdrop and one card under the logo. */
@Component({
  selector: 'quillmark-mobile-screen',
  imports: [MatIconModule],
  templateUrl: './mobile-screen.component.html',
  styleUrl: './mobile-screen.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MobileScreenComponent {}
