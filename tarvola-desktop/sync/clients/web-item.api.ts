/*
 * Reads, adds and changes items under the /web paths, and activates or deactivates devices. The
 * list reads differ in the extra data they ask for. Adding an item passes a search that looks for
 * the device under its id.
 */
import { ItemHelpGeneric } from '#common/channel/item-help-generic';
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import { ItemHelp } from '#desktop/database/help/item.help';
import { orNothing, send, sendAddition, sendForList, sendForOptional, sendUpdate } from '../rest/send';

/** Keeps the query short enough for every server on the way. */
const idsPerRequest = 100;

/**
 * Devices lie one level deeper, below /web/devices, while other items follow directly after /web.
 */
const items = (target: ItemTarget) =>
  `/web${ItemHelpGeneric.isDevice(target) ? '/devices' : ''}/${ItemHelp.toPathString(target)}`;

async function getWithParameterData(target: ItemTarget, deviceIds: number[]): Promise<AnyItemDto[]> {
  const requests: Promise<AnyItemDto[]>[] = [];
  // With 250 ids the blocks start at 0, 100 and 200, and the last one holds 50. An empty list
  // sends no request and gives an empty result.
  for (let start = 0; start < deviceIds.length; start += idsPerRequest) {
    const ids = deviceIds.slice(start, start + idsPerRequest).join(',');
    // The request is not awaited here, so all blocks are under way at the same time.
    requests.push(sendForList('getAll', `${items(target)}?withParameterData=true&deviceIdsFilter=${ids}`));
  }
  // The answers are joined in the order of the blocks, whichever arrives first. One failed block
  // fails the whole call.
  return (await Promise.all(requests)).flat();
}

/**
 * The two actions expect the confirmation of the fee under different names, which feeKey supplies.
 * Both confirmations are false unless the caller sets them, and they are sent even then.
 */
const changeAirtime =
  (action: string, feeKey: string) =>
  async (target: ItemTarget, deviceIds: number[], confirmChanges = false, confirmFee = false): Promise<void> => {
    await sendForOptional('add', `${items(target)}/tarvola/${action}`, {
      body: deviceIds,
      query: { confirmChanges, [feeKey]: confirmFee },
    });
  };

const get = (target: ItemTarget, id: number) => send<AnyItemDto>('get', `${items(target)}/${id}`);

/** Registered twice, a device would be refused as known already. */
async function findRegistered(target: ItemTarget, { id }: NewItemDto): Promise<AnyItemDto | undefined> {
  // Without an id there is nothing to look up, so no request is sent.
  const device = id ? await orNothing(get(target, id)) : undefined;
  // A device on which the user has another role is not the result of an earlier attempt to
  // register it.
  return device?.role === 'OWNER' ? device : undefined;
}

/** All items that the user can see. */
export const WebItemApi = {
  getAll: (target: ItemTarget) => sendForList<AnyItemDto>('getAll', `${items(target)}?withAdditionalFields=true`),
  getWithParameterData,
  getEverything: (target: ItemTarget) =>
    sendForList<AnyItemDto>('getAll', `${items(target)}?withAdditionalFields=true&withParameterData=true`),
  get,
  add: (target: ItemTarget, item: NewItemDto) =>
    sendAddition(items(target), item, { findMade: () => findRegistered(target, item) }),
  update: (target: ItemTarget, item: AnyItemDto) => sendUpdate(items(target), item),
  activateDevices: changeAirtime('activate-devices', 'confirmAdditionalFee'),
  deactivateDevices: changeAirtime('deactivate-devices', 'confirmFeeForReactivation'),
};
