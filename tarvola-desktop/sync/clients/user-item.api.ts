import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { PermissionRequestDto, RequestedShareDto } from '#common/records/items/share';
import { RoleEnum } from '#common/records/role';
import { deleteAnimal } from './animal-deletion';
import { itemPathWords } from './path-words';
import { send } from './send';

const items = (target: ItemTarget) => `/user/${itemPathWords[target]}`;

/** The user's own items. */
export const UserItemApi = {
  getAll: (target: ItemTarget) => send<AnyItemDto[]>('getAll', items(target)),
  get: (target: ItemTarget, id: number) => send<AnyItemDto>('get', `${items(target)}/${id}`),
  add: (target: ItemTarget, item: NewItemDto, shareAnimalWithDeployedCollarUsers?: boolean) =>
    send<AnyItemDto>('add', items(target), {
      body: item,
      query: shareAnimalWithDeployedCollarUsers ? { applyCollarRoles: true } : {},
    }),
  update: (target: ItemTarget, item: AnyItemDto, removeAccess?: boolean) =>
    send<AnyItemDto>('update', `${items(target)}/${item.id}`, {
      body: item,
      query: removeAccess === false ? { removeAccess } : {},
    }),
  delete: (target: ItemTarget, id: number) =>
    target === 'animal' ? deleteAnimal(id) : send<{ id: number }>('delete', `${items(target)}/${id}`),

  requestPermission: (target: ItemTarget, requests: PermissionRequestDto[]) =>
    send('post', `${items(target)}/send-permission-request`, { body: requests }),
  getMyRequestedShares: (target: ItemTarget) => send<RequestedShareDto[]>('get', `${items(target)}/shares/requests`),
  denyRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    send<RequestedShareDto[]>('post', `${items(target)}/shares/requests/deny`, { body: requests }),
  withdrawRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    send('post', `${items(target)}/shares/requests/withdraw`, { body: requests }),
  passOwnership: (target: ItemTarget, id: number, newOwnerEmail: string, newSelfRole?: RoleEnum) =>
    send('post', `${items(target)}/pass-ownership`, {
      body: newOwnerEmail,
      query: newSelfRole && newSelfRole !== RoleEnum.ANIMAL_READER ? { id, newSelfRole } : { id },
    }),
};
