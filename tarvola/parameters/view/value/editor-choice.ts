/*
 * Picks the editor component for a parameter and names the extra inputs it has to be given. The
 * value component creates the editor from this choice and finds a source for each extra input.
 */
import type { Type } from '@angular/core';
import type { ParameterDto } from '#common/records/catalogue/parameter';
import type { ParameterValueType } from '#common/records/enumerations/catalogue';
import { isVisibilityFlags } from '../../display/visibility-flags';
import { ParameterCollarsConfigComponent } from '../../editors/collars/parameter-collars-config.component';
import { ParameterDateTimeConfigComponent } from '../../editors/date-time/parameter-date-time-config.component';
import { ParameterInputConfigComponent } from '../../editors/input/parameter-input-config.component';
import type { ParameterEditor } from '../../editors/parameter-editor';
import { ParameterPatternInputConfigComponent } from '../../editors/pattern-input/parameter-pattern-input-config.component';
import { ParameterSelectionConfigComponent } from '../../editors/selection/parameter-selection-config.component';
import { ParameterTimeConfigComponent } from '../../editors/time/parameter-time-config.component';
import { ParameterTimespanConfigComponent } from '../../editors/timespan/parameter-timespan-config.component';
import { ParameterTimezoneConfigComponent } from '../../editors/timezone/parameter-timezone-config.component';
import { ParameterVisibilityFlagsConfigComponent } from '../../editors/visibility-flags/parameter-visibility-flags-config.component';

/**
 * These are the input names of the editors, bound as plain strings: renaming an input there needs
 * the same change here.
 */
export type OwnInput = 'userValue' | 'factoryValue' | 'patterns' | 'subsystems';

export interface EditorChoice {
  component: Type<ParameterEditor>;
  /** What it takes besides the inputs of all editors. */
  ownInputs?: OwnInput[];
}

/**
 * Value types that are missing here, SIGNED_INT for one, get the plain input field.
 */
const editors: Partial<Record<ParameterValueType, EditorChoice>> = {
  ENUMERATION: { component: ParameterSelectionConfigComponent },
  TIME_SPAN: { component: ParameterTimespanConfigComponent },
  TIME_ZONE: { component: ParameterTimezoneConfigComponent },
  LIST_UNSIGNED_INT_4: { component: ParameterCollarsConfigComponent, ownInputs: ['userValue', 'factoryValue'] },
  DAYTIME: { component: ParameterTimeConfigComponent },
  DATE_TIME: { component: ParameterDateTimeConfigComponent },
  VHF_PATTERN: { component: ParameterPatternInputConfigComponent, ownInputs: ['patterns'] },
};
const flagsEditor: EditorChoice = { component: ParameterVisibilityFlagsConfigComponent, ownInputs: ['subsystems'] };
const plainEditor: EditorChoice = { component: ParameterInputConfigComponent };

/**
 * Visibility flags are recognised by the parameter, not by its value type, and must be tested
 * first, or the table would hand them another editor. Without a value type the result is undefined
 * and no editor is created.
 */
export function editorFor(parameter: ParameterDto): EditorChoice | undefined {
  if (isVisibilityFlags(parameter)) return flagsEditor;
  return parameter.value ? (editors[parameter.value] ?? plainEditor) : undefined;
}
