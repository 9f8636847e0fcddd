/*
 * Supplies the texts for dead reckoning and motion calls. Exports, imports and the download go
 * through cancellable, so that stopping one is not reported as a failure. A binary import refused
 * as unauthorized yields collar ids to ask permission for, and no texts.
 */
import { cancellable, type NoticeRules, silent, texts } from './notice-rule';

/**
 * "12 unauthorized, 12 unauthorized, 15 unauthorized" gives [12, 15]: the Set drops repeats and
 * keeps the order. Without a match the list is empty.
 */
function unauthorizedCollarIds(message: string): number[] {
  return [...new Set(Array.from(message.matchAll(/(?<!\d)(\d+)\s+unauthorized/g), ([, id]) => Number(id)))];
}

const csvExport = (success: string) => cancellable(success, 'Failed to export CSV.');

export const motionNotices: NoticeRules = {
  deadReckoning: {
    get: silent,
    delete: texts('Session calibration deleted successfully.', 'Failed to delete session calibration.'),
    csvExport: csvExport('CSV export completed successfully.'),
  },
  motion: {
    getSharedFiles: silent,
    sharepointDownload: (message, name) =>
      cancellable(`Downloaded motion file ${name} successfully.`, `Failed to download motion file ${name}.`)(message),
    deleteSession: texts('Session deleted successfully.', 'Failed to delete session.'),
    // Only the first session names the export; an empty list falls back to "CSV export".
    csvExport: (message, { sessions: [first] }) => {
      const subject = first ? `${first.dataType} CSV export of collar ${first.collarId}` : 'CSV export';
      return csvExport(`${subject} completed successfully.`)(message);
    },
    binExport: cancellable('Binary export completed successfully.', 'Failed to export binary data.'),
    binImport: (message) =>
      message?.includes('unauthorized')
        ? { permissionRequest: unauthorizedCollarIds(message) }
        : cancellable('Binary import completed successfully.', 'Failed to import binary data.')(message),
  },
};
