/*
 * Decides for each collar whether its events can be imported, and words the status and the message
 * shown above the table. Both functions depend on their arguments alone, so the dialog can call
 * them again whenever its signals change.
 */
import { EventType } from '#common/records/enumerations/event';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { CollarDto } from '#common/records/items/device';
import { isAtLeastDataManager } from '#web/items/shares/role-tests';
import { EventTypeHelper } from '#web/shared/kinds/event-type-helper';

export type EventsByCollar = ReadonlyMap<number, readonly AnyEventDto[]>;

export interface ImportRow extends Pick<CollarDto, 'role' | 'disableSync' | 'availableEventUploadCount'> {
  collarId: number;
  importCount: number;
  canImport: boolean;
  statusMessage: string;
  /**
   * Set after a failed upload, independently of canImport: such a row may be tried again.
   */
  hasError: boolean;
}

/** The user is warned when fewer uploads than this would be left. */
const lowAllowance = 1000;

/** A local database takes everything; the allowance then limits only what is uploaded from it later. */
export function importStatus(
  {
    role,
    importCount,
    availableEventUploadCount: allowance,
  }: Pick<ImportRow, 'role' | 'importCount' | 'availableEventUploadCount'>,
  target: EventType,
  isLocal: boolean,
): Pick<ImportRow, 'canImport' | 'statusMessage'> {
  const refused = (statusMessage: string) => ({ canImport: false, statusMessage });
  const accepted = (statusMessage: string) => ({ canImport: true, statusMessage });

  // The role comes first: without it, not even a local import is accepted.
  if (!isAtLeastDataManager(role)) return refused('Need Data Manager permission');
  // No allowance means no limit to check, which differs from an allowance of 0.
  if (target === 'Activity' || allowance === undefined) return accepted('ok');
  if (isLocal && allowance < lowAllowance) return accepted('upload limit reached');
  if (!isLocal && allowance <= 0) return refused('Upload limit reached (0 remaining)');
  if (!isLocal && importCount > allowance) return refused(`Exceeds upload limit (${allowance} remaining)`);
  // The test uses what would be left, but the text names the allowance before the import: 1500
  // with 600 rows leaves 900 and reads 1500 until upload limit reached. A local import may exceed
  // the allowance and also ends up here.
  return accepted(allowance - importCount < lowAllowance ? `${allowance} until upload limit reached` : 'ok');
}

export function importMessage(target: EventType, isLocal: boolean, isOffline: boolean): string {
  const title = EventTypeHelper.toTitleString(target);
  const advice = 'Remove any collars with errors before importing.';
  if (!isLocal) return `${title} data will be uploaded to Tarvola Web. ${advice}`;
  if (target === 'Activity')
    return `Activity data is not uploaded to Tarvola Web; it will only be available locally. ${advice}`;
  const delay = isOffline
    ? ' The application is currently offline. Data will be uploaded during the next synchronization.'
    : '';
  return `${title} data can be uploaded to Tarvola Web. If not uploaded, it will only be available locally.${delay} ${advice}`;
}
