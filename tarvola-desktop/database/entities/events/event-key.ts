import type { AnyEventDto } from '#common/records/events/any-event';
import { ConvertUtil } from '#desktop/support/convert.util';

export interface KeyForm {
  /** Events that differ only in `scts` are different events. */
  primaryScts?: boolean;
  isCollarLog?: boolean;
}

/** The primary key of an event. Stored databases hold exactly this form, with no separators. */
export function eventKey(event: AnyEventDto, { primaryScts, isCollarLog }: KeyForm = {}): string {
  const time = ConvertUtil.stringToTime(event.acquisitionTime) ?? '';
  const key = `${event.idDevice}${time}${event.idSensor ?? ''}${event.extendedMessageType ?? ''}`;
  if (isCollarLog) return `${key}${event.logType ?? ''}${event.value ?? ''}`;
  return primaryScts ? `${key}${ConvertUtil.stringToTime(event.scts) ?? ''}` : key;
}

/** An event made at the desk has no `idData` field; one from the cloud has it, even if empty. */
export function isLocalEvent(event: object): boolean {
  return !('idData' in event);
}
