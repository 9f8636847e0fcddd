import type { CameraScheduleRuleType } from '#common/records/enumerations/schedule';
import {
  type Bounds,
  COMMANDED_VIDEO_SECONDS,
  isWithin,
  MAX_PERIOD_MINUTES,
  MAX_PHOTO_INTERVAL_SECONDS,
  PHOTO_COUNT,
  TRIGGER_VALUES,
  VIDEO_SECONDS,
} from '#common/records/schedules/schedule-bounds';
import { isPreviewableRule, readCameraTime } from '../../model/camera-rule';
import type { DraftCameraRule } from '../../model/rule-map';
import { type CameraFormatOption, hasFormatOf } from '../cameras-format.service';

/** What the cameras at hand can do: the formats of each mode, if known, and whether high activity starts a capture. */
export interface CameraAbilities extends Record<CameraScheduleRuleType, readonly CameraFormatOption[] | undefined> {
  hasHighActivityTrigger: boolean;
}

const isVideo = (rule: DraftCameraRule) => rule.cameraScheduleRuleType === 'VIDEO';
const isTimer = (rule: DraftCameraRule) => rule.cameraScheduleRuleMainTrigger === 'TIMER';

function isCycleTimeValid(rule: DraftCameraRule): boolean {
  return isWithin(rule.cycleTime, [0, MAX_PERIOD_MINUTES * 60]);
}

/** One capture has to end before the timer starts the next. */
function isTimeValid(rule: DraftCameraRule): boolean {
  const size = rule.size ?? 0;
  const captureSeconds = isVideo(rule) ? size : (size - 1) * (rule.pictureInterval ?? 0);
  return !isTimer(rule) || captureSeconds <= (rule.mainTriggerValue ?? 0) * 60;
}

/** A start that can be read at all has a time of day below 24 hours. */
function isOffsetValid(rule: DraftCameraRule): boolean {
  return readCameraTime(rule.startTime).isValid;
}

function isTriggerValueValid({ cameraScheduleRuleMainTrigger: trigger, mainTriggerValue }: DraftCameraRule): boolean {
  if (!trigger || trigger === 'HIGH_ACTIVITY') return true;
  const bounds = TRIGGER_VALUES.get(trigger);
  return !!bounds && isWithin(mainTriggerValue, bounds);
}

/** Equal times pass. */
function isEndDateAfterStartDate({ startTime, endTime }: DraftCameraRule): boolean {
  return readCameraTime(endTime).toMillis() >= readCameraTime(startTime).toMillis();
}

type Check = [passes: (rule: DraftCameraRule) => boolean, message: (position: number) => string];

const rangeText = ([least, most]: Bounds) => `${least} to ${most}`;

/** A command to the cloud or a template may ask for more than the shell writes. */
const lengths = {
  commanded: { video: COMMANDED_VIDEO_SECONDS, interval: [15, 255] },
  written: { video: VIDEO_SECONDS, interval: [15, MAX_PHOTO_INTERVAL_SECONDS] },
} satisfies Record<string, Record<string, Bounds>>;

const checksWithin = ({ video, interval }: Record<'video' | 'interval', Bounds>): Check[] => [
  [isCycleTimeValid, (position) => `Repeat interval could be between 0 min to 65535 min for rule ${position}`],
  [isTimeValid, (position) => `Video length should not be greater than time interval for rule ${position}!`],
  [isOffsetValid, (position) => `Start time should not be greater than 24 hours for rule ${position}!`],
  [
    (rule) => isVideo(rule) || rule.size === 1 || isWithin(rule.pictureInterval, interval),
    (position) => `Photo interval should be between ${rangeText(interval)} seconds for rule ${position}`,
  ],
  [
    (rule) => !isVideo(rule) || isWithin(rule.size, video),
    (position) => `Video length should be between ${rangeText(video)} seconds for rule ${position}`,
  ],
  [
    (rule) => isVideo(rule) || isWithin(rule.size, PHOTO_COUNT),
    (position) => `Photo count should be between ${rangeText(PHOTO_COUNT)} for rule ${position}`,
  ],
  [
    (rule) => !isTimer(rule) || isTriggerValueValid(rule),
    (position) => `Time interval should be between 1 to 65535 minutes for rule ${position}`,
  ],
  [
    (rule) => isTimer(rule) || isTriggerValueValid(rule),
    (position) => `The value of the trigger is out of range for rule ${position}`,
  ],
  [isEndDateAfterStartDate, (position) => `End date should be after start date for rule ${position}`],
];

function abilityChecks(abilities: CameraAbilities): Check[] {
  return [
    [
      // A rule keeps its format when its mode changes, and the other mode may not have it.
      (rule) => hasFormatOf(rule, isVideo(rule) ? abilities.VIDEO : abilities.PICTURE),
      (position) => `Please select a format for rule ${position}`,
    ],
    [
      (rule) => rule.cameraScheduleRuleMainTrigger !== 'HIGH_ACTIVITY' || abilities.hasHighActivityTrigger,
      (position) => `The trigger High Activity is not available for rule ${position}`,
    ],
  ];
}

/** Rules that are still being set up are not judged. */
export function cameraScheduleErrors(
  rules: readonly DraftCameraRule[],
  isWrittenByShell: boolean,
  abilities?: CameraAbilities,
): string[] {
  const checks = checksWithin(isWrittenByShell ? lengths.written : lengths.commanded);
  const allChecks = abilities ? [...checks, ...abilityChecks(abilities)] : checks;
  return rules.flatMap((rule, index) =>
    isPreviewableRule(rule) && rule.cameraScheduleRuleType
      ? allChecks.filter(([passes]) => !passes(rule)).map(([, message]) => message(index + 1))
      : [],
  );
}
