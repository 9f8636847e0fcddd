/*
 * Supplies the texts shown after calls on items, shares, deployments and events. A rule gets the
 * failure text, or undefined after a success, and prepares the texts for both outcomes without
 * choosing between them. Where silentOn is used, a failure that holds one of the listed phrases
 * gets a silent notice instead, so the caller has to handle that case. Phrases are matched as
 * case-sensitive substrings.
 */
import { ErrorEnum } from '#common/error.enum';
import { withoutUpload } from '../error-texts';
import { notice, type NoticeRules, silentOn, texts } from './notice-rule';

/**
 * Adds the plural s only for more than one id: kind "collar" with [7] gives "collar 7", with [7,
 * 9] "collars 7,9".
 */
function devices(kind: string, ids: number[]): string {
  return `${kind}${ids.length > 1 ? 's' : ''} ${ids.join(',')}`;
}

export const itemNotices: NoticeRules = {
  item: {
    // The page of an item that the user may not see offers to ask for it.
    get: (message) => silentOn(['unauthorized', 'not found'], message, {}),
    getMyRequestedShares: (message) => silentOn(['need to be online'], message, {}),
    add: (message, kind) =>
      silentOn(['You may request permission from', 'is not yet registered by any user'], message, {
        success: `Added ${kind} successfully.`,
        error: `Failed to add ${kind}. Error: ${message}`,
      }),
    // The third argument here is an object that carries the id, whereas delete below gets the bare
    // id.
    update: (message, kind, { id }) =>
      notice(message, `Updated ${kind} ${id} successfully.`, `Failed to update ${kind} ${id}.`),
    delete: (message, kind, id) =>
      notice(message, `Deleted ${kind} ${id} successfully.`, `Failed to delete ${kind} ${id}.`),
    activateDevices: (message, kind, ids) =>
      silentOn(['Monthly service fee: starts today'], message, {
        success: `Activated airtime for ${devices(kind, ids)} successfully.`,
        error: `Failed to activate airtime. Error: ${message}`,
      }),
    // Matches the cloud's "Please confirm" with either case of its first letter.
    deactivateDevices: (message, kind, ids) =>
      silentOn(['lease confirm'], message, {
        success: `Deactivated airtime for ${devices(kind, ids)} successfully.`,
        error: `Failed to deactivate airtime. Error: ${message}`,
      }),
  },
  share: {
    add: (message, kind) => notice(message, `Shared ${kind} successfully.`, `Failed to share ${kind}.`),
    update: (message, kind, id) =>
      notice(message, `Updated ${kind} ${id} role successfully.`, `Failed to update ${kind} role.`),
    delete: (message, kind, id) =>
      notice(message, `Removed access to ${kind} ${id} successfully.`, `Failed to remove access to ${kind}.`),
  },
  deployment: {
    add: texts('Added deployment successfully.', 'Failed to add deployment.'),
    // An animal's last deployment goes only with the animal, which the user is asked about.
    update: (message) =>
      silentOn(
        [ErrorEnum.LAST_DEPLOYMENT],
        message,
        notice(message, 'Updated deployment successfully.', 'Failed to update deployment.'),
      ),
    delete: (message) =>
      silentOn(
        [ErrorEnum.LAST_DEPLOYMENT],
        message,
        notice(message, 'Deleted deployment successfully.', 'Failed to delete deployment.'),
      ),
  },
  event: {
    openByCollar: texts(undefined, 'Failed to export.'),
    openByAnimal: texts(undefined, 'Failed to export.'),
    nextPortion: texts(undefined, 'Failed to export.'),
    // While portion.moreFollows is set, the success text is withheld, so a file sent in portions
    // is reported once, after its last one. If the message holds the NOT_UPLOADED marker, what
    // follows the marker becomes uploadFailure and yields an info, which is shown in place of the
    // error. Without a message or a marker, uploadFailure is undefined and so is info.
    fileImport: (message, target, _rows, portion) => {
      const success = `${target} file imported successfully.`;
      const [, uploadFailure] = message?.split(`${ErrorEnum.NOT_UPLOADED}: `) ?? [];
      return {
        ...notice(message, portion?.moreFollows ? undefined : success, `Failed to import ${target} file.`),
        info: uploadFailure && withoutUpload(success, uploadFailure),
      };
    },
  },
};
