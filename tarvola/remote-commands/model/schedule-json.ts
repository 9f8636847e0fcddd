/*
 * Writes a schedule to a JSON file and reads one back for an editor. An export wraps the schedule
 * in an envelope with version and source and stores it under its stored type. An import parses the
 * chosen file, unwraps the envelope if there is one, checks the shape, and then compares stored
 * types. Problems with the content come back as an error text in the result.
 */
import type { ScheduleType } from '#common/records/enumerations/schedule';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { exportTelemetryJson } from '#web/shared/export/json-export';
import { memberOf } from '#web/shared/objects/member-of';
import { takeChosenFile } from './chosen-file';
import { storedScheduleType } from './schedule-types';

const envelope = { version: 1, source: 'remote-commands' } as const;

export type ScheduleJsonFile = typeof envelope & { exportedAt: string; schedule: ScheduleDto };

/** Neither member is set when no file was chosen. */
export interface ScheduleJsonImport {
  schedule?: ScheduleDto;
  error?: string;
}

export function toScheduleJsonExport(schedule: ScheduleDto): ScheduleJsonFile {
  // `userDefined` is taken out here and does not reach the file. The two lists are taken out so
  // that they are written only when they have entries.
  const { userDefined, rules, cameraScheduleRules, ...members } = schedule;
  return {
    ...envelope,
    exportedAt: new Date().toISOString(),
    schedule: {
      ...members,
      scheduleType: storedScheduleType(schedule.scheduleType),
      ...(rules?.length ? { rules } : {}),
      ...(cameraScheduleRules?.length ? { cameraScheduleRules } : {}),
    },
  };
}

/**
 * A whole run of other characters becomes one hyphen, so at most one is left to strip at each end:
 * "a / b!" gives "a-b".
 */
export function sanitizeFileNamePart(text: string): string {
  return text.replace(/[^A-Za-z0-9_]+/g, '-').replace(/^-|-$/g, '') || 'schedule';
}

/**
 * Without a template name the text begins with the hyphen, which the clean-up removes.
 */
export function scheduleJsonFileName(scheduleType: string, templateName?: string | null): string {
  return sanitizeFileNamePart(`${templateName ?? ''}-${scheduleType}`);
}

export function exportScheduleJsonFile(schedule: ScheduleDto, templateName?: string | null): void {
  exportTelemetryJson(scheduleJsonFileName(schedule.scheduleType, templateName), toScheduleJsonExport(schedule));
}

/** The schedule of an exported file, or a bare schedule. */
export function readScheduleJson(value: unknown): ScheduleDto | undefined {
  // Both marks must match. A file with another version is judged as a bare schedule, and passes
  // only if its outer object has the shape of one.
  const isEnvelope = memberOf(value, 'version') === envelope.version && memberOf(value, 'source') === envelope.source;
  return [isEnvelope ? memberOf(value, 'schedule') : undefined, value].find(isSchedule);
}

/** Reads the file of a file input's change event for the editor of a type. Never fails. */
export async function importScheduleJson(event: Event, editorType: ScheduleType): Promise<ScheduleJsonImport> {
  const file = takeChosenFile(event);
  if (!file) return {};
  try {
    // The await has to stay inside the try, so that a failed read ends in the catch just as a
    // parse error does.
    const schedule = readScheduleJson(JSON.parse(await file.text()));
    if (!schedule) return { error: 'Invalid schedule JSON file.' };
    // Both sides are mapped, so a GPS file fits a PROXIMITY editor. The message shows the types
    // before mapping.
    if (storedScheduleType(schedule.scheduleType) !== storedScheduleType(editorType)) {
      return { error: `Imported schedule type "${schedule.scheduleType}" does not match "${editorType}".` };
    }
    // The schedule keeps the type from the file, which may differ from the editor's among the
    // GPS-like types.
    return { schedule };
  } catch {
    return { error: 'Unable to import schedule JSON file.' };
  }
}

/** Checks the shape that the editors rely on. Whether the values make sense is for the schedule's own checks. */
function isSchedule(value: unknown): value is ScheduleDto {
  // The type only has to be some non-empty text here; an unknown one is stopped later, when it
  // does not match the editor's.
  const type = memberOf(value, 'scheduleType');
  const areRulesReadable = (list: string) => isListOf(memberOf(value, list), isRule);
  return typeof type === 'string' && type !== '' && ['rules', 'cameraScheduleRules'].every(areRulesReadable);
}

function isRule(rule: object): boolean {
  return (
    hasMembersOfType(rule, 'string', ['startTime', 'endTime']) &&
    hasMembersOfType(rule, 'number', ['periodLength', 'skipCount', 'cycleTime', 'onTime', 'size']) &&
    isListOf(memberOf(rule, 'sequences'), (sequence) =>
      hasMembersOfType(sequence, 'number', ['offset', 'duration', 'fixRate']),
    )
  );
}

/** An absent member passes. */
function hasMembersOfType(record: object, type: 'string' | 'number', names: string[]): boolean {
  // The loose comparison lets null pass as well as undefined. A number written as text, such as
  // "5", is refused.
  return names.map((name) => memberOf(record, name)).every((member) => member == null || typeof member === type);
}

/** An absent list passes. */
function isListOf(list: unknown, isEntry: (entry: object) => boolean): boolean {
  if (list == null) return true;
  // The truth test is needed because `typeof null` is also "object", and `isEntry` expects a real
  // object.
  return Array.isArray(list) && list.every((entry: unknown) => !!entry && typeof entry === 'object' && isEntry(entry));
}
