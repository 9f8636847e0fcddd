/*
 * Describes the calls for items, their shares and their deployments. An `ItemTarget` comes first
 * wherever an entry serves more than one kind of item, and an id is passed along with it.
 * Deployments link an animal and a collar, so they can be looked up from either side. The optional
 * flags for confirming and for access may be left out, so whoever answers these calls has to
 * handle `undefined` beside true and false.
 */
import type { Edit } from '../../records/edits';
import type { ItemTarget, ShareRole } from '../../records/enumerations/item';
import type { AnimalSpeciesDto } from '../../records/items/animal';
import type { AnyItemDto, ItemUpdateDto, NewItemDto } from '../../records/items/any-item';
import type { CollarDashboardDto } from '../../records/items/dashboard';
import type { DeploymentDto, NewDeploymentDto } from '../../records/items/deployment';
import type { PermissionRequestDto, RequestedShareDto, ShareDto } from '../../records/items/share';
import type { SuccessResult } from '../../records/result';
import { type } from '../placeholder';

/**
 * Activating and deactivating share this shape, so a new argument reaches both. The flags are
 * positional: to confirm only the fee, a caller still has to pass a value for `confirmChanges`.
 */
type AirtimeChange = (target: ItemTarget, deviceIds: number[], confirmChanges?: boolean, confirmFee?: boolean) => void;

/**
 * These entries take a collar id without a target, as they concern collars alone.
 */
export const sharedItem = () => ({
  enableCollarSync: type<(collarId: number) => SuccessResult>(),
  disableCollarSync: type<(collarId: number) => SuccessResult>(),
});

/**
 * An edit is the fourth argument of `update`, so a caller with nothing to say about access writes
 * `update(target, item, undefined, edit)`. Without that placeholder the edit would land in
 * `removeAccess`, which the compiler refuses. Entries that answer `unknown` promise no usable
 * result.
 */
export const item = () => ({
  ...sharedItem(),
  getAll: type<(target: ItemTarget, withParameter?: boolean) => AnyItemDto[]>(),
  get: type<(target: ItemTarget, id: number) => AnyItemDto>(),
  add: type<(target: ItemTarget, item: NewItemDto, shareAnimalWithDeployedCollarUsers?: boolean) => AnyItemDto>(),
  delete: type<(target: ItemTarget, id: number, keepAccess?: boolean) => void>(),
  /** Of the page's record, only the edit changes what is there by now. Without one, the whole record does. */
  update: type<(target: ItemTarget, item: ItemUpdateDto, removeAccess?: boolean, edit?: Edit) => AnyItemDto>(),
  requestPermission: type<(target: ItemTarget, requests: PermissionRequestDto[]) => unknown>(),
  getMyRequestedShares: type<(target: ItemTarget) => RequestedShareDto[]>(),
  denyRequestedShares: type<(target: ItemTarget, requests: RequestedShareDto[]) => RequestedShareDto[]>(),
  withdrawRequestedShares: type<(target: ItemTarget, requests: RequestedShareDto[]) => unknown>(),
  getAnimalSpecies: type<() => AnimalSpeciesDto[]>(),
  passOwnership: type<(target: ItemTarget, id: number, newOwnerEmail: string, newSelfRole?: ShareRole) => unknown>(),
  activateDevices: type<AirtimeChange>(),
  deactivateDevices: type<AirtimeChange>(),
  getDashboardCollars: type<() => CollarDashboardDto[]>(),
});

/** Every change answers the item's shares as they are afterwards. */
export const share = () => ({
  get: type<(target: ItemTarget, id: number) => ShareDto[]>(),
  add: type<(target: ItemTarget, id: number, shares: ShareDto[]) => ShareDto[]>(),
  update: type<(target: ItemTarget, id: number, shares: ShareDto[]) => ShareDto[]>(),
  delete: type<(target: ItemTarget, id: number, shares: ShareDto[], keepAccess?: boolean) => ShareDto[]>(),
});

/**
 * Changing and deleting a deployment can both carry `confirmAnimalDeletion`; adding one cannot.
 * The flag is the second argument in both, and `edit` follows it in `update`.
 */
export const deployment = () => ({
  getAll: type<() => DeploymentDto[]>(),
  get: type<(id: number) => DeploymentDto>(),
  getByAnimal: type<(animalId: number) => DeploymentDto[]>(),
  getByCollar: type<(collarId: number) => DeploymentDto[]>(),
  add: type<(deployment: NewDeploymentDto) => DeploymentDto>(),
  /** `edit` as for an item. */
  update: type<(deployment: DeploymentDto, confirmAnimalDeletion?: boolean, edit?: Edit) => DeploymentDto>(),
  delete: type<(id: number, confirmAnimalDeletion?: boolean) => void>(),
});
