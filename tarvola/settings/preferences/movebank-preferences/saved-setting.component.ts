import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { MatTooltipModule } from '@angular/material/tooltip';

/** A stored text that is only shown, with the ways to get help on it, change it and delete it. */
@Component({
  selector: 'quillmark-saved-setting',
  imports: [MatButtonModule, MatIconModule, MatInputModule, MatTooltipModule],
  templateUrl: './saved-setting.component.html',
  host: { class: 'row' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SavedSettingComponent {
  readonly label = input.required<string>();
  readonly value = input.required<string>();
  readonly helpText = input.required<string>();

  readonly help = output();
  readonly edit = output();
  readonly remove = output();
}
