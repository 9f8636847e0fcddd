import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { clamp } from '#common/clamp';
import type { CameraScheduleRuleMainTrigger } from '#common/records/enumerations/schedule';
import { TRIGGER_VALUES } from '#common/records/schedules/schedule-bounds';
import { HeaderFieldComponent } from '#web/shared/header/header-field/header-field.component';
import { HeaderGroupComponent } from '#web/shared/header/header-group/header-group.component';
import { HeaderItemComponent } from '#web/shared/header/header-item/header-item.component';
import type { DraftCameraRule } from '../../../model/rule-map';
import { DAY_MINUTES } from '../../../model/schedule-limits';
import { PopUpEditor } from '../../pop-up-editor';
import { type Unit, UnitFieldsComponent } from '../../unit-fields/unit-fields.component';
import {
  ADDITIONAL_CONDITION_TRIGGER_OPTIONS,
  labelOf,
  selectedConditions,
  TRIGGER_OPTIONS,
  VIT_TRIGGER_OPTIONS,
} from '../camera-options';
import { getTimeGpsString, getHoverTimeGpsString, getTriggerValueString } from '../camera-texts';

/** What `mainTriggerValue` means under one trigger. Without units it is one of the VIT options. */
interface TriggerValue {
  label: string;
  units?: Unit[];
  /** Minutes carry over from the trigger that was chosen before; anything else starts at its least value. */
  isMinutes?: boolean;
}

function minutesValue(label: string, mostHours: number): TriggerValue {
  const units = [
    { label: 'Days', size: DAY_MINUTES, max: 45 },
    { label: 'Hours', size: 60, max: mostHours },
    { label: 'Minutes', max: 59 },
  ];
  return { label, units, isMinutes: true };
}

const triggerValues: Partial<Record<CameraScheduleRuleMainTrigger, TriggerValue>> = {
  GPS: { label: 'Skip Count', units: [{ label: 'Skip Count', max: 15 }] },
  TIMER: minutesValue('Time Interval', 23),
  VIT: { label: 'Expected' },
  PROXIMITY_PRELIMANARY: minutesValue('Lock Time', 59),
};

/** What starts a capture inside a camera rule's window, and under which further conditions. */
@Component({
  selector: 'rc-camera-trigger',
  imports: [HeaderFieldComponent, HeaderGroupComponent, HeaderItemComponent, UnitFieldsComponent],
  templateUrl: './camera-trigger.component.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CameraTriggerComponent extends PopUpEditor<DraftCameraRule> {
  readonly offersHighActivity = input(false);

  protected readonly vitOptions = VIT_TRIGGER_OPTIONS;
  protected readonly conditionOptions = ADDITIONAL_CONDITION_TRIGGER_OPTIONS;
  protected readonly form = new FormGroup({
    trigger: new FormControl<CameraScheduleRuleMainTrigger | null>(null),
    vitExpected: new FormControl<number | null>(null),
    conditions: new FormControl<string[]>([]),
  });

  protected readonly triggerOptions = computed(() =>
    TRIGGER_OPTIONS.filter(({ value }) => value !== 'HIGH_ACTIVITY' || this.offersHighActivity()),
  );
  protected readonly triggerValue = computed(() => {
    const trigger = this.stored().cameraScheduleRuleMainTrigger;
    return trigger && triggerValues[trigger];
  });
  /** A rule keeps its conditions under a trigger that offers none, and so has to show them. */
  protected readonly hasConditions = computed(() => {
    const trigger = this.stored().cameraScheduleRuleMainTrigger;
    return trigger === 'GPS' || trigger === 'TIMER' || selectedConditions(this.stored()).length > 0;
  });
  protected readonly texts = computed(() => ({
    trigger: labelOf(TRIGGER_OPTIONS, this.stored().cameraScheduleRuleMainTrigger),
    value: getTriggerValueString(this.stored()),
    conditions: this.readonly() ? selectedConditions(this.stored()).join(', ') : getTimeGpsString(this.stored()),
    conditionsTooltip: getHoverTimeGpsString(this.stored()),
  }));

  protected show(rule: DraftCameraRule): void {
    this.form.setValue({
      trigger: rule.cameraScheduleRuleMainTrigger ?? null,
      vitExpected: rule.mainTriggerValue ?? null,
      conditions: selectedConditions(rule),
    });
  }

  protected onTriggerChanged(): void {
    const trigger = this.form.value.trigger ?? undefined;
    const carried = trigger && triggerValues[trigger]?.isMinutes ? this.stored().mainTriggerValue : 0;
    this.edited.emit({ cameraScheduleRuleMainTrigger: trigger, mainTriggerValue: withinBounds(trigger, carried) });
  }

  protected updateValue(value: number): void {
    this.edited.emit({ mainTriggerValue: withinBounds(this.stored().cameraScheduleRuleMainTrigger, value) });
  }

  protected updateAdditionalCondition(): void {
    const selected = this.form.value.conditions ?? [];
    this.edited.emit(
      Object.fromEntries(this.conditionOptions.map(({ flag, value }) => [flag, selected.includes(value)])),
    );
  }
}

/** Nothing for a trigger that takes no value. */
function withinBounds(trigger: CameraScheduleRuleMainTrigger | undefined, value = 0): number | undefined {
  const bounds = trigger && TRIGGER_VALUES.get(trigger);
  return bounds && clamp(value, ...bounds);
}
