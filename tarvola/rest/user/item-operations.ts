/*
 * Builds the operation tables that the item classes share, so that a kind of item needs little
 * more than its base path. itemOperations covers single items, several items at once and their
 * shares, and it spreads in the permission requests. groupOperations adds the same sort of
 * operations for groups under the base path. The functions only return plain tables; they become
 * methods once a class passes them to apiClass. Since the results are spread, a later key of the
 * same name replaces an earlier one.
 */
import type { ShareRole } from '#common/records/enumerations/item';
import type { NewItemDto } from '#common/records/items/any-item';
import type { GroupDto } from '#common/records/items/item';
import type { PermissionRequestDto, RequestedShareDto, ShareDto } from '#common/records/items/share';
import { json, list, made, noAccept } from '../frame/answers';
import { del, get, post, put } from '../frame/operation';
import { body, flag, idsBody, int64Path, optionalQuery, query } from '../frame/parameters';

/**
 * Used for items and for groups alike; the path decides which of the two the number means.
 */
const id = int64Path('id');
/**
 * The body for the shares of one item or one group, whose id is in the path.
 */
const shares = body<readonly ShareDto[]>('shareDto');
/**
 * The body for many items in one request: the keys are item ids, so { 12: [a], 15: [b] } pairs
 * share a with item 12 and share b with item 15.
 */
const sharesByItemId = body<Readonly<Record<number, readonly ShareDto[]>>>('requestBody');
/**
 * Taken by editGroup, deleteGroup and deleteGroupShares, but not by the operations that add or
 * update shares.
 */
const removeAccess = flag('removeAccess');

/** What a kind calls its bodies; the names show in the message about a missing one. */
interface BodyNames {
  /**
   * Both names may be left out and then end up as shareableDto. For edit the default sits in
   * itemOperations; an undefined permissionRequests is passed on and triggers the default of
   * permissionRequestOperations.
   */
  edit?: string;
  permissionRequests?: string;
}

/** How a user asks for a role on an item or a group, and how its owners answer. */
export function permissionRequestOperations(base: string, requestsName = 'shareableDto') {
  // The base may be that of a kind or of its groups: /collars gives /collars/shares/requests, and
  // /collars/groups gives /collars/groups/shares/requests. The method names stay the same in both
  // cases.
  return {
    getMyRequestedShares: get(`${base}/shares/requests`, [], list<RequestedShareDto>()),
    denyRequestedShares: post(`${base}/shares/requests/deny`, [body<readonly RequestedShareDto[]>('requestedShare')]),
    withdrawRequestedShares: post(`${base}/shares/requests/withdraw`, [
      body<readonly RequestedShareDto[]>('selfRequestedShare'),
    ]),
    sendPermissionRequestsForDevices: post(`${base}/send-permission-request`, [
      body<readonly PermissionRequestDto[]>(requestsName),
    ]),
  };
}

/** The operations that all nine kinds of item have. */
export function itemOperations<Dto>(base: string, { edit = 'shareableDto', permissionRequests }: BodyNames = {}) {
  // Dto is the kind's record type and exists only at compile time. Several reads and deletions are
  // POST requests because their ids or filters travel in the body. There is no operation for
  // adding an item, so a kind that allows it declares addObject itself.
  return {
    getAllObjects: get(base, [optionalQuery<readonly number[]>('ids')], list<Dto>()),
    getAllObjectsWithFilterInBody: post(`${base}/get`, [body('requestBody')], list<Dto>()),
    getObject: get(`${base}/{id}`, [id], json<Dto>()),
    editObject: put(`${base}/{id}`, [id, body<Partial<Dto>>(edit)], json<Dto>()),
    deleteObject: del(`${base}/{id}`, [id]),
    deleteMultipleObjects: post(`${base}/multiple/deletion`, [idsBody()]),
    getObjectShares: get(`${base}/{id}/shares`, [id], list<ShareDto>()),
    addObjectShares: post(`${base}/{id}/shares`, [id, shares]),
    updateObjectShares: put(`${base}/{id}/shares`, [id, shares]),
    deleteObjectShares: post(`${base}/{id}/shares/delete`, [id, shares]),
    getAllObjectShares: post(`${base}/shares/get`, [body('requestBody')]),
    addSharesToMultipleObjects: post(`${base}/shares`, [sharesByItemId]),
    deleteSharesForMultipleObjects: post(`${base}/shares/delete`, [sharesByItemId], noAccept),
    editMyShare: put(`${base}/{id}/my-share`, [id, body('myShareDto')]),
    ...permissionRequestOperations(base, permissionRequests),
    /** The body is the new owner's e-mail address, which the service wants bare and not as a JSON string. */
    passOwnership: post(`${base}/pass-ownership`, [
      query<number>('id'),
      body<string>('body'),
      optionalQuery<ShareRole>('newSelfRole'),
    ]),
  };
}

/** Animals, collars and traps can be grouped. */
export function groupOperations(base: string) {
  // For /traps this is /traps/groups, so a group's shares are at /traps/groups/{id}/shares.
  const groups = `${base}/groups`;
  const group = body<NewItemDto>('groupDto');
  // These keys differ from those of itemOperations, so one class can spread both. The permission
  // requests for groups are left out because their names would replace the ones for items.
  return {
    getAllGroups: get(groups, [], list<GroupDto>()),
    addGroup: post(groups, [group], made<GroupDto>()),
    getGroup: get(`${groups}/{id}`, [id], json<GroupDto>()),
    editGroup: put(`${groups}/{id}`, [id, group, removeAccess], json<GroupDto>()),
    deleteGroup: del(`${groups}/{id}`, [id, removeAccess]),
    getGroupShares: get(`${groups}/{id}/shares`, [id], list<ShareDto>()),
    addGroupShares: post(`${groups}/{id}/shares`, [id, shares]),
    updateGroupShares: put(`${groups}/{id}/shares`, [id, shares]),
    deleteGroupShares: post(`${groups}/{id}/shares/delete`, [id, shares, removeAccess]),
  };
}
