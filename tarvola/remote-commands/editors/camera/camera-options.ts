/*
 * Pairs the values stored in camera rules with the labels shown for them, and reads those tables
 * in both helpers. labelOf turns one stored value into its label, while selectedConditions
 * collects the conditions a rule has switched on. The order of a table is the order in which its
 * entries are found and returned.
 */
import type { CameraScheduleRuleMainTrigger, CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import type { CameraRuleCondition } from '#common/records/schedules/schedule';
import type { DraftCameraRule } from '../../model/rule-map';

interface Option<Value> {
  value: Value;
  label: string;
}

export const MODE_OPTIONS: Option<CameraScheduleRuleType>[] = [
  { value: 'VIDEO', label: 'Video' },
  { value: 'PICTURE', label: 'Photo' },
];

export const PRIORITY_OPTIONS: Option<number>[] = [
  { value: 1, label: 'Standard' },
  { value: 2, label: 'High' },
];

/**
 * The values must match CameraScheduleRuleMainTrigger letter for letter, PROXIMITY_PRELIMANARY
 * included, or the table does not compile.
 */
export const TRIGGER_OPTIONS: Option<CameraScheduleRuleMainTrigger>[] = [
  { value: 'GPS', label: 'GPS' },
  { value: 'TIMER', label: 'Time' },
  { value: 'VIT', label: 'VIT' },
  { value: 'PROXIMITY_PRELIMANARY', label: 'Proximity' },
  { value: 'HIGH_ACTIVITY', label: 'High Activity (Beta)' },
];

export const VIT_TRIGGER_OPTIONS: Option<number>[] = [
  { value: 1, label: 'Expelled Trigger' },
  { value: 2, label: 'No Contact Trigger' },
  { value: 3, label: 'Exp. & No Contact Trigger' },
];

/**
 * A condition is stored as its own boolean field on the rule, and flag names that field. Value and
 * flag need not read alike: "vit implanted" is kept as ruleOnlyValidVitNotExpelledState.
 */
export const ADDITIONAL_CONDITION_TRIGGER_OPTIONS: (Option<string> & { flag: CameraRuleCondition })[] = [
  { value: 'proximity', label: 'Proximity', flag: 'ruleOnlyValidOnProximityState' },
  { value: 'no proximity', label: 'No Proximity', flag: 'ruleOnlyValidOnNoProximityState' },
  { value: 'inside virtual fence', label: 'Inside Virtual Fence', flag: 'ruleOnlyValidInsideVirtualFence' },
  { value: 'outside virtual fence', label: 'Outside Virtual Fence', flag: 'ruleOnlyValidOutsideVirtualFence' },
  { value: 'vit implanted', label: 'VIT Implanted', flag: 'ruleOnlyValidVitNotExpelledState' },
  { value: 'vit expelled', label: 'VIT Expelled', flag: 'ruleOnlyValidVitExpelledState' },
  { value: 'vit contact', label: 'VIT Contact', flag: 'ruleOnlyValidVitContactState' },
  { value: 'vit no contact', label: 'VIT No Contact', flag: 'ruleOnlyValidVitNoContactState' },
];

/** Empty for a value that is not on offer. */
export function labelOf<Value>(options: readonly Option<Value>[], value: Value | undefined): string {
  // Compares strictly, so the text "1" does not find the priority 1 and yields an empty label.
  return options.find((option) => option.value === value)?.label ?? '';
}

/**
 * Skips flags that are false or undefined and keeps the order of the table, whatever order they
 * were chosen in. A rule with just ruleOnlyValidInsideVirtualFence set gives ["inside virtual
 * fence"].
 */
export function selectedConditions(rule: DraftCameraRule): string[] {
  return ADDITIONAL_CONDITION_TRIGGER_OPTIONS.filter(({ flag }) => rule[flag]).map(({ value }) => value);
}
