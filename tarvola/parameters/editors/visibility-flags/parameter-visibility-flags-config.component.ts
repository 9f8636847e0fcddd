/*
 * Edits a bit mask as a multiple choice of subsystems, in which a subsystem's identifier is the
 * position of its bit. The incoming mask is tested against the options on offer to find the chosen
 * ones, and each new choice is summed up into a fresh mask for the host.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MatSelectModule } from '@angular/material/select';
import type { SubsystemDto } from '#common/records/catalogue/parameter';
import { isSubsystemVisible, VISIBILITY_FLAGS } from '../../display/visibility-flags';
import { ParameterEditorActionsComponent } from '../actions/parameter-editor-actions.component';
import { ParameterEditor } from '../parameter-editor';

const LAST_OFFERED_IDENTIFIER = 20;

@Component({
  selector: 'quillmark-parameter-visibility-flags-config',
  imports: [MatSelectModule, ParameterEditorActionsComponent],
  templateUrl: './parameter-visibility-flags-config.component.html',
  styleUrl: '../editor.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ParameterVisibilityFlagsConfigComponent extends ParameterEditor {
  readonly subsystems = input<readonly SubsystemDto[] | null>();

  /**
   * Identifier 0 is valid, so only null and undefined are dropped, not every falsy one. The filter
   * makes a new array, so sorting leaves the input's own list untouched.
   */
  protected readonly options = computed(() =>
    (this.subsystems() ?? [])
      .filter(({ identifier }) => identifier != null && identifier <= LAST_OFFERED_IDENTIFIER)
      .sort((first, second) => first.identifier - second.identifier),
  );

  /**
   * Depends on the options too, so subsystems that arrive late still get selected. A missing or
   * empty value counts as 0.
   */
  protected readonly chosen = this.fieldState(() =>
    this.options()
      .map(({ identifier }) => identifier)
      .filter((identifier) => isSubsystemVisible(identifier, this.value() || 0)),
  );

  /** What is not chosen is switched off, also what is not on offer. */
  protected choose(identifiers: number[]): void {
    this.chosen.set(identifiers);
    // Identifiers 0 and 2 give 1 + 4 = "5". No choice gives "0", which is a value and does not
    // withdraw the edit. Each identifier may occur only once, as a second 1 would add up to 4, the
    // bit of 2.
    this.emit(String(identifiers.reduce((mask, identifier) => mask + 2 ** identifier, 0)));
  }

  protected override name(): string {
    return super.name() || VISIBILITY_FLAGS;
  }

  protected override clear(): void {
    this.chosen.set([]);
  }
}
