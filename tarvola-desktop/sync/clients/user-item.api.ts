/*
 * Reads, adds, changes and deletes items, handles requests for permission and passes ownership on.
 * The paths all start from the word for the target. Some changes may leave the user without the
 * item, so their searches read it again and take its absence or its new role as the sign that an
 * earlier attempt has worked. Deleting an animal leaves this path and goes to deleteAnimal.
 */
import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { PermissionRequestDto, RequestedShareDto } from '#common/records/items/share';
import { RoleEnum } from '#common/records/role';
import { ItemHelp } from '#desktop/database/help/item.help';
import { deleteAnimal } from './animal-deletion';
import { orNothing, type Search, send, sendAddition, sendDeletion, sendForList, sendUpdate } from '../rest/send';

const items = (target: ItemTarget) => `/user/${ItemHelp.toPathString(target)}`;

const getAll = (target: ItemTarget) => sendForList<AnyItemDto>('getAll', items(target));
const get = (target: ItemTarget, id: number) => send<AnyItemDto>('get', `${items(target)}/${id}`);

/** Only the owner can pass an item on, and is its owner no longer as soon as that is done. */
async function findPassedOn(target: ItemTarget, id: number): Promise<{ id: number } | undefined> {
  const item = await orNothing(get(target, id));
  // As long as the role is OWNER, nothing has been passed on. With any other role the item itself
  // is the result, and if it can no longer be read, the bare id takes its place.
  return item?.role === 'OWNER' ? undefined : (item ?? { id });
}

/** The item as it was sent, if it is gone. */
const findDeleted = async <Item extends { id: number }>(target: ItemTarget, item: Item) =>
  (await orNothing(get(target, item.id))) ? undefined : item;

/**
 * Only an explicit false is sent as removeAccess, while true and undefined leave it out. The
 * search is passed only when membersIds is an empty list. An item without that field gets none.
 */
const update = (target: ItemTarget, item: AnyItemDto, removeAccess?: boolean) =>
  sendUpdate(items(target), item, {
    query: removeAccess === false ? { removeAccess } : {},
    // A group ends with its last member.
    findMade: item.membersIds?.length === 0 ? () => findDeleted(target, item) : undefined,
  });

/** The user's own items. */
export const UserItemApi = {
  getAll,
  get,
  // The search for an earlier attempt comes from the caller. The query stays empty unless the
  // collar users are to share the animal.
  add: (
    target: ItemTarget,
    item: NewItemDto,
    shareAnimalWithDeployedCollarUsers?: boolean,
    findMade?: Search<AnyItemDto>,
  ) =>
    sendAddition(items(target), item, {
      query: shareAnimalWithDeployedCollarUsers ? { applyCollarRoles: true } : {},
      findMade,
    }),
  update,
  // For anything but an animal, an item that can no longer be read counts as deleted, and { id }
  // is then the result.
  delete: (target: ItemTarget, id: number) =>
    target === 'animal'
      ? deleteAnimal(id)
      : sendDeletion(`${items(target)}/${id}`, { findMade: () => findDeleted(target, { id }) }),

  requestPermission: (target: ItemTarget, requests: PermissionRequestDto[]) =>
    send('post', `${items(target)}/send-permission-request`, { body: requests }),
  getMyRequestedShares: (target: ItemTarget) =>
    sendForList<RequestedShareDto>('get', `${items(target)}/shares/requests`),
  // Denying and withdrawing both send the whole requests and not just ids, but only denying hands
  // back a list.
  denyRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    sendForList<RequestedShareDto>('post', `${items(target)}/shares/requests/deny`, { body: requests }),
  withdrawRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    send('post', `${items(target)}/shares/requests/withdraw`, { body: requests }),
  // The body is the new owner's email alone. The own new role joins the id in the query, unless it
  // is missing or ANIMAL_READER.
  passOwnership: (target: ItemTarget, id: number, newOwnerEmail: string, newSelfRole?: RoleEnum) =>
    send('post', `${items(target)}/pass-ownership`, {
      body: newOwnerEmail,
      query: newSelfRole && newSelfRole !== RoleEnum.ANIMAL_READER ? { id, newSelfRole } : { id },
      findMade: () => findPassedOn(target, id),
    }),
};
