import type { ItemTarget } from '#common/records/enumerations/item';
import type { AnyItemDto, NewItemDto } from '#common/records/items/any-item';
import type { PermissionRequestDto, RequestedShareDto } from '#common/records/items/share';
import { RoleEnum } from '#common/records/role';
import { ItemHelp } from '#desktop/database/help/item.help';
import { CatchUtil } from '#desktop/support/catch.util';
import { UploadHelp } from '../upload/upload.help';
import { itemTitle } from '../upload/work-notices';
import { deleteAnimal } from './animal-deletion';
import { complete } from './complete';
import { DeploymentApi } from './deployment.api';
import { send, sendAddition, sendForList, sendUpdate } from './send';

const items = (target: ItemTarget) => `/user/${ItemHelp.toPathString(target)}`;

const getAll = (target: ItemTarget) => sendForList<AnyItemDto>('getAll', items(target));
const get = (target: ItemTarget, id: number) => send<AnyItemDto>('get', `${items(target)}/${id}`);

/** Of what is refused, there is nothing to find. */
const search = (target: ItemTarget, id: number) => get(target, id).catch(CatchUtil.userUpload('search before'));

/** A colleague may have renamed the animal meanwhile, but each user gives it a colour of their own. */
async function findAnimal({ name, colorRgbCode, deployments }: NewItemDto): Promise<AnyItemDto | undefined> {
  const [first] = deployments ?? [];
  const deployed = first && (await DeploymentApi.findOnDay(first));
  const animal = deployed && (await search('animal', deployed.animalId));
  if (!animal) return undefined;
  const isSent = animal.name === name || (colorRgbCode && animal.colorRgbCode === colorRgbCode);
  const made = isSent && (await DeploymentApi.findMade({ ...first, animalId: animal.id }));
  return made ? { ...animal, deployments: [made] } : undefined;
}

/** The user's own group with the same name and members, if it has come into being since the last synchronisation. */
async function findGroup(target: ItemTarget, { name, membersIds }: NewItemDto): Promise<AnyItemDto | undefined> {
  const members = new Set(membersIds);
  for (const group of await getAll(target)) {
    const isAlike = group.name === name && members.symmetricDifference(new Set(group.membersIds)).size === 0;
    if (isAlike && group.role === 'OWNER' && !(await UploadHelp.isKnown(target, group.id))) return group;
  }
  return undefined;
}

/** Finds what an earlier attempt to add the item has made, or somebody who had the same to enter. */
async function findMade(target: ItemTarget, item: NewItemDto): Promise<AnyItemDto | undefined> {
  const found = await (target === 'animal' ? findAnimal(item) : findGroup(target, item));
  if (!found) return undefined;
  const completed = await complete(itemTitle(target, found.name), found, item, (dto) => update(target, dto));
  return { ...completed, deployments: found.deployments };
}

/** Only the owner can pass an item on, and is its owner no longer as soon as that is done. */
async function findPassedOn(target: ItemTarget, id: number): Promise<{ id: number } | undefined> {
  const item = await search(target, id);
  return item?.role === 'OWNER' ? undefined : (item ?? { id });
}

/** The item as it was sent, if it is gone. */
const findDeleted = async <Item extends { id: number }>(target: ItemTarget, item: Item) =>
  (await search(target, item.id)) ? undefined : item;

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
  findMade,
  add: (target: ItemTarget, item: NewItemDto, shareAnimalWithDeployedCollarUsers?: boolean) =>
    sendAddition(items(target), item, {
      query: shareAnimalWithDeployedCollarUsers ? { applyCollarRoles: true } : {},
      findMade: () => findMade(target, item),
    }),
  update,
  delete: (target: ItemTarget, id: number) =>
    target === 'animal'
      ? deleteAnimal(id)
      : send<{ id: number }>('delete', `${items(target)}/${id}`, { findMade: () => findDeleted(target, { id }) }),

  requestPermission: (target: ItemTarget, requests: PermissionRequestDto[]) =>
    send('post', `${items(target)}/send-permission-request`, { body: requests }),
  getMyRequestedShares: (target: ItemTarget) =>
    sendForList<RequestedShareDto>('get', `${items(target)}/shares/requests`),
  denyRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    send<RequestedShareDto[]>('post', `${items(target)}/shares/requests/deny`, { body: requests }),
  withdrawRequestedShares: (target: ItemTarget, requests: RequestedShareDto[]) =>
    send('post', `${items(target)}/shares/requests/withdraw`, { body: requests }),
  passOwnership: (target: ItemTarget, id: number, newOwnerEmail: string, newSelfRole?: RoleEnum) =>
    send('post', `${items(target)}/pass-ownership`, {
      body: newOwnerEmail,
      query: newSelfRole && newSelfRole !== RoleEnum.ANIMAL_READER ? { id, newSelfRole } : { id },
      findMade: () => findPassedOn(target, id),
    }),
};
