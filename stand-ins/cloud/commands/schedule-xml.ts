/*
 * Turns the text of a schedule file into a schedule record by matching elements and attributes
 * with regular expressions. Element holds the raw attribute text and inner text of one match and
 * searches them on demand, so a bad or missing attribute is refused when it is read. The schedule
 * type comes from the caller, not the file, and decides which elements are looked for. Ranges are
 * not checked here.
 */
import {
  CameraScheduleRuleMainTrigger,
  CameraScheduleRuleType,
  type ScheduleType,
} from '#common/records/enumerations/schedule';
import type { CameraScheduleRuleDto, ScheduleDto, ScheduleRuleDto } from '#common/records/schedules/schedule';
import { refuse } from '../refusal';

const DEFAULT_SKIP_COUNT_REFUSAL =
  'Default skip count is not supported in TARVOLA. Please confirm that default skip count will be transformed to skip count = 0.';

class Element {
  constructor(
    private readonly attributes: string,
    private readonly content = '',
  ) {}

  children(name: string): Element[] {
    // The name must be followed by whitespace or the end of the tag, so 'rule' does not match a
    // longer name such as 'ruleset'. Content runs to the nearest closing tag, across line breaks,
    // so an element cannot contain another of its own name. A self-closing tag has no content, and
    // the constructor's default makes it empty.
    const pattern = new RegExp(`<${name}(\\s[^>]*?)?(?:/>|>(.*?)</${name}>)`, 'gs');
    return [...this.content.matchAll(pattern)].map(([, attributes = '', content]) => new Element(attributes, content));
  }

  optional(name: string): string | undefined {
    // The required whitespace keeps a name from matching the tail of a longer one. The first
    // attribute matches too, because children captures the space before it.
    return new RegExp(`\\s${name}="([^"]*)"`).exec(this.attributes)?.[1];
  }

  text(name: string): string {
    return this.optional(name) ?? refuse(400, `The schedule file lacks the attribute '${name}'.`);
  }

  number(name: string): number {
    const value = Number(this.text(name));
    return Number.isFinite(value) ? value : refuse(400, `The attribute '${name}' is not a number.`);
  }

  optionalNumber(name: string): number | undefined {
    // An absent attribute gives undefined, but one that is present and not a number is still
    // refused.
    return this.optional(name) === undefined ? undefined : this.number(name);
  }

  oneOf<Value>(name: string, values: Record<string, Value>): Value {
    const text = this.text(name);
    // Compares with the values of the enumeration, not its keys, and returns the matching value
    // with its own type.
    return Object.values(values).find((value) => value === text) ?? refuse(400, `'${text}' is no value of '${name}'.`);
  }
}

function toRule(rule: Element, mayZeroSkipCount: boolean): ScheduleRuleDto {
  // The word must be recognized before the number is read, since optionalNumber would refuse it.
  // With consent, skipCount="default" becomes 0; without it, the whole file is refused.
  const hasDefaultSkipCount = rule.optional('skipCount') === 'default';
  if (hasDefaultSkipCount && !mayZeroSkipCount) refuse(400, DEFAULT_SKIP_COUNT_REFUSAL);
  return {
    startTime: rule.text('startTime'),
    endTime: rule.text('endTime'),
    periodLength: rule.number('periodLength'),
    skipCount: hasDefaultSkipCount ? 0 : rule.optionalNumber('skipCount'),
    sequences: rule.children('sequence').map((sequence) => ({
      offset: sequence.number('offset'),
      duration: sequence.number('duration'),
      fixRate: sequence.optionalNumber('fixRate'),
    })),
  };
}

function toCameraRule(rule: Element): CameraScheduleRuleDto {
  return {
    cameraScheduleRuleType: rule.oneOf('type', CameraScheduleRuleType),
    cameraScheduleRuleMainTrigger: rule.oneOf('trigger', CameraScheduleRuleMainTrigger),
    mainTriggerValue: rule.optionalNumber('triggerValue'),
    startTime: rule.text('startTime'),
    endTime: rule.text('endTime'),
    cycleTime: rule.number('cycleTime'),
    onTime: rule.number('onTime'),
    size: rule.number('size'),
    pictureInterval: rule.optionalNumber('pictureInterval'),
    cameraFormatId: rule.optionalNumber('cameraFormatId'),
    videoRecordMode: rule.optionalNumber('videoRecordMode'),
  };
}

/**
 * Reads this stand-in's own form of a schedule file, whose attributes carry the names and units of the records:
 *
 *     <schedule>
 *       <rule startTime="2026-01-01" endTime="2026-12-31" periodLength="1440" skipCount="default">
 *         <sequence offset="0" duration="1440" fixRate="3600"/>
 *       </rule>
 *     </schedule>
 *
 * A camera schedule has `cameraRule` elements instead.
 */
export function readScheduleXml(xml: string, scheduleType: ScheduleType, mayZeroSkipCount: boolean): ScheduleDto {
  // The whole text becomes the content of a nameless outer element, so the root is found by the
  // same search as its descendants. Further schedule elements are ignored.
  const root = new Element('', xml).children('schedule').at(0) ?? refuse(400, 'This is not a schedule file.');
  const schedule = { scheduleType, userDefined: true };
  // A file without matching elements gives an empty list, not a refusal.
  return scheduleType === 'CAMERA'
    ? { ...schedule, cameraScheduleRules: root.children('cameraRule').map(toCameraRule) }
    : { ...schedule, rules: root.children('rule').map((rule) => toRule(rule, mayZeroSkipCount)) };
}
