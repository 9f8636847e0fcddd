/*
 * Holds what the user is told about the outcome of an API operation, keyed by names such as
 * `userApi.Animals.addObject`. An entry may give a fixed success text and an error rule, which
 * turns the backend's message and the HTTP status into the text to show or into one of two
 * sentinels. Small factories build the common entries, and rules nest: one can silence certain
 * refusals and hand the rest to another. `showHttpErrorSnackbar` looks up the rule and resolves
 * the sentinels.
 */
import { ErrorEnum } from '#common/error.enum';
import type { ApiOperationName } from '../registry/api-operations';

/** An error rule's answer for "show nothing". */
export const NO_NOTICE = 'noSnackBar';
/** An error rule's answer for "word the notice by the HTTP status". */
export const STATUS_NOTICE = 'default';

/**
 * The caller passes a general text as `message` if the response has none, and `NaN` as `status` if
 * the error is not an HTTP response. `NaN === 400` is false, so such an error takes a rule's
 * fallback branch.
 */
type ErrorRule = (message: string, status: number) => string;

export interface OperationMessages {
  readonly success?: string;
  readonly error?: ErrorRule;
}

const silent: ErrorRule = () => NO_NOTICE;
/**
 * Has the same effect as leaving out the error rule. It exists for `silentOn` and
 * `silentOnBadRequest`, which need a rule to hand on to.
 */
const byStatus: ErrorRule = () => STATUS_NOTICE;

/** The cloud explains what is wrong with the user's input. Without its answer, it may have taken the command. */
const commandRefusal: ErrorRule = (message, status) => {
  // Only for a 400 does the cloud's own text reach the user; a 500 with a message still gets the
  // wording of its status.
  if (status === 400) return message;
  // Angular reports 0 when no response could be read, and the other three can come from a gateway
  // in front of the cloud. None of them proves that the command was not taken, so a plain failure
  // text would invite sending it twice.
  return [0, 502, 503, 504].includes(status)
    ? 'Tarvola Web has not answered, but may have taken the command. Look for it on the Commands page before you send it again.'
    : STATUS_NOTICE;
};

/**
 * `action` lands in the middle of the sentence, so it is a lower-case verb phrase without a full
 * stop: `failedTo('add animal')` makes "Name is taken" into "Failed to add animal. Error: Name is
 * taken".
 */
function failedTo(action: string): ErrorRule {
  return (message) => `Failed to ${action}. Error: ${message}`;
}

/** Some refusals are questions to the user, which the caller shows in a dialog of its own. */
function silentOn(phrases: readonly string[], otherwise: ErrorRule): ErrorRule {
  // One phrase found anywhere in the message is enough, and case counts. The phrases have to
  // follow the backend's wording: if that changes, the refusal falls through to `otherwise` and is
  // shown as an error.
  return (message, status) =>
    phrases.some((phrase) => message.includes(phrase)) ? NO_NOTICE : otherwise(message, status);
}

/**
 * Goes by the status alone, whatever the message says. In `webApi.Collars.add` it wraps a
 * `silentOn`, so any 400 is silent, while another status still has its message checked for the
 * phrases before `failedTo` words it.
 */
function silentOnBadRequest(otherwise: ErrorRule): ErrorRule {
  return (message, status) => (status === 400 ? NO_NOTICE : otherwise(message, status));
}

function change(success: string, action: string): OperationMessages {
  return { success, error: failedTo(action) };
}

/**
 * Differs from `change` in that the message follows without the label "Error:".
 */
function returnChange(success: string, verb: string): OperationMessages {
  return { success, error: (message) => `Failed to ${verb} RMA. ${message}` };
}

/** An animal's last deployment goes only with the animal, which the user is asked about. */
function deploymentChange(success: string, action: string): OperationMessages {
  return { success, error: silentOn([ErrorEnum.LAST_DEPLOYMENT], failedTo(action)) };
}

/**
 * `devices` appears only in the success text; a failure reads "Failed to activate airtime" for
 * collars and traps alike.
 */
function activation(devices: string): OperationMessages {
  return {
    success: `Activated airtime for ${devices} successfully.`,
    error: silentOn(['Monthly service fee: starts today'], failedTo('activate airtime')),
  };
}

function deactivation(devices: string): OperationMessages {
  return {
    success: `Deactivated airtime for ${devices} successfully.`,
    // Without its first letter, the phrase matches "Please" and "please" alike.
    error: silentOn(['lease confirm'], failedTo('deactivate airtime')),
  };
}

/**
 * `satisfies` checks the keys against `ApiOperationName`, so a misspelt operation does not
 * compile. The declared type is wider on purpose of lookup: any string may be used as a key, and
 * the result may be `undefined`, which readers have to handle.
 */
export const apiOperationMessages: Readonly<Record<string, OperationMessages | undefined>> = {
  'userApi.ReportIssues.reportIssue': {
    success: 'Issue reported successfully. Email sent.',
    // Leaves out the backend's message, unlike the rules that `failedTo` makes.
    error: () => 'Failed to report issue.',
  },
  'userApi.Animals.addObject': change('Animal added successfully.', 'add animal'),
  'userApi.Animals.editObject': change('Animal updated successfully.', 'update animal'),
  'userApi.Animals.deleteObject': change('Animal deleted successfully.', 'delete animal'),
  'userApi.Animals.deleteMultipleObjects': change('Animals deleted successfully.', 'delete animals'),
  'userApi.Animals.addObjectShares': change('Animal shared successfully.', 'share animal'),
  'userApi.Animals.updateObjectShares': change('Animal share updated successfully.', 'update animal share'),
  'userApi.Animals.deleteObjectShares': change('Animal share removed successfully.', 'remove animal share'),
  'userApi.Animals.passOwnership': change('Ownership passed successfully.', 'pass ownership'),
  'webApi.Collars.update': change('Updated collar successfully.', 'update collar'),
  'userApi.Collars.deleteObject': change('Deleted collar successfully.', 'delete collar'),
  'userApi.Collars.addObjectShares': change('Shared collar successfully.', 'share collar'),
  'userApi.Collars.updateObjectShares': change('Updated collar role successfully.', 'update collar role'),
  'userApi.Collars.deleteObjectShares': change('Removed access to collar successfully.', 'remove access to collar'),
  'userApi.Deployments.addDeploymentToAnimal': change('Added deployment successfully.', 'add deployment'),
  'userApi.Deployments.updateDeployment': deploymentChange('Updated deployment successfully.', 'update deployment'),
  'userApi.Deployments.deleteDeployment': deploymentChange('Deleted deployment successfully.', 'delete deployment'),
  'userApi.AccountAndPreferences.putUserPreferences': change('Updated preferences successfully.', 'update preferences'),
  'webApi.Movebank.addAccount': change('Set movebank username successfully.', 'set movebank username'),
  'webApi.Movebank.updateAccount': change('Updated movebank username successfully.', 'update movebank username'),
  'webApi.Movebank.deleteAccount': change('Removed movebank username successfully.', 'remove movebank username'),
  'webApi.Movebank.activateForwardingForDevices': change(
    'Added movebank forwarding successfully.',
    'add movebank forwarding',
  ),
  'webApi.Movebank.removeForwardingFromDevices': change(
    'Removed movebank forwarding successfully.',
    'remove movebank forwarding',
  ),
  'webApi.ESRI.changeEsriProjectUrl': change('Changed esri forwarding successfully.', 'change esri forwarding'),
  'webApi.ESRI.addEsriProject': change('Added esri forwarding successfully.', 'add esri forwarding'),
  'webApi.ESRI.deleteEsriProject': change('Removed esri forwarding successfully.', 'remove esri forwarding'),
  'webApi.Notifications.addAddress': change('Added address successfully.', 'add address'),
  'webApi.Notifications.addRule': { error: failedTo('add notification rule') },
  'webApi.Notifications.deleteRule': change('Deleted notification rule successfully.', 'delete notification rule'),
  'webApi.Notifications.deleteMultipleRules': change(
    'Deleted notification rules successfully.',
    'delete notification rules',
  ),
  'userApi.APIKeys.createApiKey': change('API token created.', 'create API token'),
  'userApi.APIKeys.revokeApiKey': change('API token deleted.', 'delete API token'),
  'webApi.Collars.add': {
    success: 'Added collar successfully.',
    error: silentOnBadRequest(
      silentOn(['You may request permission from', 'is not yet registered by any user'], failedTo('add collar')),
    ),
  },
  'webApi.Traps.add': { success: 'Added trap successfully.', error: silentOnBadRequest(byStatus) },
  'webApi.Collars.activateDevicesFromTarvola': activation('collars'),
  'webApi.Collars.deactivateDevicesFromTarvola': deactivation('collars'),
  'webApi.Traps.activateDevicesFromTarvola': activation('traps'),
  'webApi.Traps.deactivateDevicesFromTarvola': deactivation('traps'),
  'pyxApi.RmaCustomer.addRma': returnChange('RMA created successfully.', 'create'),
  'pyxApi.RmaCustomer.editRma': returnChange('RMA updated successfully.', 'update'),
  'pyxApi.RmaCustomer.deleteRma': returnChange('RMA canceled successfully.', 'cancel'),
  'userApi.APIKeys.getAllApiKeys': { error: failedTo('load API tokens') },
  'webApi.Collars.getById': { error: silentOn(['DEVICE_MANAGER'], byStatus) },
  'dsApi.Schedules.fromXmlString': { error: silentOn(['Default skip count is not supported in TARVOLA'], byStatus) },
  'userApi.ESRIIdentity.exchange': { error: silent },
  'userApi.ESRIIdentity.getSession': { error: silent },
  'userApi.ESRIIdentity.deleteSession': { error: silent },
  'userApi.ESRIIdentity.getAccessToken': { error: silent },
  'webApi.Collars.getSharedMotionFiles': { error: silent },
  'webApi.Commands.addRemoteCommand': { error: commandRefusal },
  'webApi.Commands.validateRemoteCommand': { error: silent },
  'uploadCollectorApi.WildlifeEventUpload.customerWildlifeEventUpload': { error: silent },
} satisfies Partial<Record<ApiOperationName, OperationMessages>>;
