/*
 * Manages the Movebank account and the devices that forward data to it. The account calls share
 * one path and differ in their method, and devices are passed as a body of ids.
 */
import type { MovebankAccountDto } from '#common/records/account/forwarding';
import { send, sendDeletion, sendForList, sendForOptional } from '../rest/send';

const account = '/web/rest/movebank/account';

export const MovebankApi = {
  get: () => send<MovebankAccountDto>('get', account),
  // The account starts with an empty device list, and addDevices fills it.
  set: (movebankUsername: string) =>
    send<MovebankAccountDto>('post', account, { body: { movebankUsername, deviceList: [] } }),
  // Sends the name alone, without the device list that set includes.
  update: (movebankUsername: string) => send<MovebankAccountDto>('patch', account, { body: { movebankUsername } }),
  delete: () => sendDeletion(account),
  addDevices: (deviceIds: number[]) =>
    sendForList<number>('post', `${account}/forwarding-devices`, { body: deviceIds }),
  removeDevices: (deviceIds: number[]) =>
    sendForList<number>('delete', `${account}/forwarding-devices`, { body: deviceIds }),
  syncDevices: (deviceIds: number[]) =>
    sendForOptional('post', '/web/rest/movebank/dataupload/data', { body: deviceIds }),
};
