import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatSelectModule } from '@angular/material/select';
import type { SubsystemDto } from '#common/records/catalogue/parameter';
import { isSubsystemVisible, VISIBILITY_FLAGS } from '../../display/visibility-flags';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor, wholeNumber } from '../parameter-editor';

const LAST_OFFERED_IDENTIFIER = 20;

const maskOf = (identifiers: readonly number[]) => identifiers.reduce((mask, identifier) => mask + 2 ** identifier, 0);

@Component({
  selector: 'quillmark-parameter-visibility-flags-config',
  imports: [MatSelectModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-visibility-flags-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterVisibilityFlagsConfigComponent extends ParameterEditor {
  readonly subsystems = input<readonly SubsystemDto[] | null>();

  protected readonly options = computed(() =>
    (this.subsystems() ?? [])
      .filter(({ identifier }) => identifier != null && identifier <= LAST_OFFERED_IDENTIFIER)
      .sort((first, second) => first.identifier - second.identifier),
  );

  private readonly flags = computed(() => wholeNumber(this.value()) ?? 0);
  private readonly visible = computed(() =>
    this.options()
      .map(({ identifier }) => identifier)
      .filter((identifier) => isSubsystemVisible(identifier, this.flags())),
  );
  protected readonly chosen = this.fieldState(() => this.visible());

  /** Bits that are not on offer stay as they came. */
  protected choose(identifiers: number[]): void {
    this.chosen.set(identifiers);
    this.emit(String(this.flags() - maskOf(this.visible()) + maskOf(identifiers)));
  }

  protected override name(): string {
    return super.name() || VISIBILITY_FLAGS;
  }

  protected override clear(): void {
    this.chosen.set([]);
  }
}
