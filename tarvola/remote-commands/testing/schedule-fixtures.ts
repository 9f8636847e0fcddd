import type { CameraScheduleRuleDto, ScheduleRuleDto, ScheduleSequenceDto } from '#common/records/schedules/schedule';

/** A permanent daily rule with one sequence: a fix every two hours unless told otherwise. */
export function ruleWith(
  rule: Partial<ScheduleRuleDto> = {},
  sequence: Partial<ScheduleSequenceDto> = {},
): ScheduleRuleDto {
  return {
    startTime: '2000-01-01',
    endTime: '2050-01-01',
    periodLength: 1440,
    skipCount: 0,
    sequences: [{ offset: 0, duration: 1440, fixRate: 7200, ...sequence }],
    ...rule,
  };
}

/** Ten seconds of video every two hours unless told otherwise. */
export function cameraRuleWith(rule: Partial<CameraScheduleRuleDto> = {}): CameraScheduleRuleDto {
  return {
    cameraScheduleRuleType: 'VIDEO',
    cameraScheduleRuleMainTrigger: 'TIMER',
    mainTriggerValue: 120,
    startTime: '2024-01-01T00:00:00Z',
    endTime: '2049-01-01T23:59:59Z',
    cycleTime: 86_400,
    onTime: 86_400,
    size: 10,
    cameraFormatId: 1,
    ...rule,
  };
}

/** The change event of a file input in which this file was chosen. */
export function fileChoice(text: string, name = 'schedule.json'): Event {
  const input = document.createElement('input');
  Object.defineProperty(input, 'files', { value: [new File([text], name)] });
  const event = new Event('change');
  input.dispatchEvent(event);
  return event;
}
