import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatIconModule } from '@angular/material/icon';
import { MatTooltipModule } from '@angular/material/tooltip';

export interface EditorAction {
  icon: string;
  tooltip: string;
  color?: string;
  /** Without it the button is only there for its tooltip. */
  run?: () => void;
}

/** The small buttons after an editor's fields. */
@Component({
  selector: 'quillmark-parameter-editor-actions',
  imports: [MatButtonModule, MatIconModule, MatTooltipModule],
  templateUrl: './parameter-editor-actions.component.html',
  styleUrl: './parameter-editor-actions.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterEditorActionsComponent {
  readonly actions = input.required<readonly EditorAction[]>();
}
