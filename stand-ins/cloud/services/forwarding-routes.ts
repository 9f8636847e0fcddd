/*
 * Manages where an account's collar data goes: a Movebank account with a list of devices, and an
 * Esri project with device ids. The handlers change the account's objects in place and mostly
 * answer with the changed object. Adding or uploading a device requires the data manager role on
 * the collar. Removing one does not, so a device can still be taken out once that role is gone.
 */
import type { EsriProjectDto, MovebankAccountDto } from '#common/records/account/forwarding';
import { requireItem } from '../items/access';
import { refuse } from '../refusal';
import type { Call, Route } from '../route';
import { wholeDevice } from '../store/event-query';

const MOVEBANK = '/web/rest/movebank';

const forwardable = (call: Call, id: number) => requireItem(call, 'collar', id, 'DATA_MANAGER').record.id;

function setMovebankName(call: Call): MovebankAccountDto {
  const { movebankUsername } = call.body<MovebankAccountDto>();
  if (!movebankUsername) refuse(400, 'A Movebank user name is required.');
  // Assigning into the existing object keeps the device list when the name changes.
  return Object.assign(call.account.movebank, { movebankUsername });
}

/**
 * The user name decides whether an account exists, because deleting one leaves an object with an
 * empty device list.
 */
function movebankOf({ account }: Call): MovebankAccountDto {
  return account.movebank.movebankUsername ? account.movebank : refuse(400, 'You have no Movebank account.');
}

function stopForwarding(call: Call): MovebankAccountDto {
  const movebank = movebankOf(call);
  const ids = call.list<number>();
  movebank.deviceList = movebank.deviceList?.filter(({ idDevice }) => !ids.includes(idDevice));
  return movebank;
}

function startForwarding(call: Call): MovebankAccountDto {
  const creationTimestamp = new Date().toISOString();
  const added = call
    .list<number>()
    .map((id) => ({ idDevice: forwardable(call, id), forwardData: true, creationTimestamp }));
  // The roles are checked above, so a refusal leaves the list as it was. Stopping first reads the
  // same ids from the body and removes their old entries: with 1 and 2 in the list, starting 2 and
  // 3 gives 1, 2, 3, where 2 has a new timestamp and no upload figures.
  const movebank = stopForwarding(call);
  movebank.deviceList = [...(movebank.deviceList ?? []), ...added];
  return movebank;
}

function uploadToMovebank(call: Call): void {
  const { events } = call.store;
  const ids = call.list<number>().map((id) => forwardable(call, id));
  // Nothing is transferred here; the entries only note the upload. Ids that are not being
  // forwarded are ignored.
  for (const device of movebankOf(call).deviceList?.filter(({ idDevice }) => ids.includes(idDevice)) ?? []) {
    device.highestUploadId = events.maxId;
    device.uploadedDataCount = events.count('Position', [wholeDevice(device.idDevice)]);
  }
}

const projectOf = ({ account }: Call): EsriProjectDto =>
  account.esriProject ?? refuse(404, 'You have no Esri project.');

function setProjectDevice(call: Call, isForwarded: boolean): EsriProjectDto {
  const project = projectOf(call);
  const id = Number(call.query('deviceId'));
  const others = project.deviceIds?.filter((other) => other !== id) ?? [];
  // Taking the id out before appending it avoids duplicates: adding 5 to [5, 7] gives [7, 5]. If
  // the role is missing, the refusal comes before the assignment and the list stays.
  project.deviceIds = isForwarded ? [...others, forwardable(call, id)] : others;
  return project;
}

export const forwardingRoutes: Route[] = [
  ['GET', `${MOVEBANK}/account`, ({ account }) => account.movebank],
  ['POST', `${MOVEBANK}/account`, setMovebankName],
  ['PATCH', `${MOVEBANK}/account`, setMovebankName],
  ['DELETE', `${MOVEBANK}/account`, ({ account }) => (account.movebank = { deviceList: [] })],
  ['POST', `${MOVEBANK}/account/forwarding-devices`, startForwarding],
  ['DELETE', `${MOVEBANK}/account/forwarding-devices`, stopForwarding],
  ['POST', `${MOVEBANK}/dataupload/data`, uploadToMovebank],
  ['GET', '/web/esri', ({ account }) => account.esriProject],
  ['POST', '/web/esri', (call) => (call.account.esriProject = { url: call.query('url'), deviceIds: [] })],
  ['PUT', '/web/esri/change-url', (call) => Object.assign(projectOf(call), { url: call.query('url') })],
  ['DELETE', '/web/esri', ({ account }) => (account.esriProject = undefined)],
  ['PUT', '/web/esri/add-device', (call) => setProjectDevice(call, true)],
  ['DELETE', '/web/esri/delete-device', (call) => setProjectDevice(call, false)],
];
