/*
 * Describes the administrators' endpoints for device returns, all under `/admin/rmas`, as one
 * table that `apiClass` turns into an injectable on `pyxPackage`. Paths address either a whole
 * return by `{rmaId}` or one item in it by `{itemId}` as well. Steps such as receipt, inspection
 * and packing have their own paths and bodies instead of going through the general edit. The table
 * itself sets no order between these steps. Only the attachment download declares its answer, as a
 * file.
 */
import { Injectable } from '@angular/core';
import { file } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, optionalQuery, query, textPath } from '../frame/parameters';
import { pyxPackage } from './package';

/**
 * Part of every path except those of `addRma`, `searchRmas` and `isBatteryTypeInUse`, which do not
 * refer to one existing return.
 */
const rmaId = textPath('rmaId');
/**
 * Comes after `rmaId` wherever it is used, since an item is addressed within its return.
 * Operations for several devices, such as `inspectDevices` and `packDevices`, do without it and
 * send their details in the body.
 */
const itemId = textPath('itemId');

/** Device returns, from intake to shipping. */
@Injectable({ providedIn: 'root' })
export class RmaAdmin extends apiClass(pyxPackage, {
  addRma: post('/admin/rmas', [query<boolean>('sendNotification'), body('adminAddRma')]),
  addRmaComment: post('/admin/rmas/{rmaId}/rma-comments', [rmaId, body('adminRmaCommentRequest')]),
  assignDevice: put('/admin/rmas/{rmaId}/items/{itemId}/device', [rmaId, itemId, body('adminRmaAssignDevice')]),
  confirmRmaPackageReceived: put('/admin/rmas/{rmaId}/package-received', [
    rmaId,
    query<boolean>('sendNotification'),
    body('adminRmaPackageReceived'),
  ]),
  decideDispositions: put('/admin/rmas/{rmaId}/dispositions', [rmaId, body('adminRmaDisposition')]),
  deleteRmaComment: del('/admin/rmas/{rmaId}/rma-comments/{commentId}', [rmaId, textPath('commentId')]),
  downloadAttachment: get('/admin/rmas/{rmaId}/download-attachment', [rmaId, query<string>('filename')], file()),
  editRma: put('/admin/rmas/{rmaId}', [rmaId, query<boolean>('editAttachments'), body('adminEditRma')]),
  editRmaComment: put('/admin/rmas/{rmaId}/rma-comments/{commentId}', [
    rmaId,
    textPath('commentId'),
    body('adminRmaCommentRequest'),
  ]),
  failIdentification: put('/admin/rmas/{rmaId}/items/{itemId}/identification-failed', [
    rmaId,
    itemId,
    body('adminRmaIdentificationFailed'),
  ]),
  getHistory: get('/admin/rmas/{rmaId}/history', [rmaId]),
  inspectDevices: put('/admin/rmas/{rmaId}/inspections', [rmaId, body('adminRmaDeviceInspection')]),
  isBatteryTypeInUse: get('/admin/rmas/battery-types/{batteryTypeId}/in-use', [textPath('batteryTypeId')]),
  notifyDataAvailable: post('/admin/rmas/{rmaId}/data-available-notification', [rmaId]),
  packDevices: post('/admin/rmas/{rmaId}/pack-devices', [rmaId, body('adminRmaPackDevice')]),
  patchIntakeDetails: patch('/admin/rmas/{rmaId}/items/{itemId}/intake-details', [
    rmaId,
    itemId,
    body('adminRmaIntakeDetailsPatch'),
    optionalQuery<readonly string[]>('fieldsToRemove'),
  ]),
  recordDataRead: put('/admin/rmas/{rmaId}/items/{itemId}/data-read', [rmaId, itemId, body('adminRmaRecordDataRead')]),
  removeItems: post('/admin/rmas/{rmaId}/remove-items', [rmaId, body('adminRmaRemoveItem')]),
  searchRmas: post('/admin/rmas/search', [body('adminSearchRma')]),
  sendPackageFromUsToDe: post('/admin/rmas/{rmaId}/send-package-from-us-to-de', [rmaId]),
  shipDevices: post('/admin/rmas/{rmaId}/ship-devices', [rmaId, body('adminRmaShipDevice')]),
  unassignDevice: del('/admin/rmas/{rmaId}/items/{itemId}/device', [rmaId, itemId]),
  updateIdentification: put('/admin/rmas/{rmaId}/items/{itemId}/identification', [
    rmaId,
    itemId,
    body('adminRmaIdentificationComment'),
  ]),
}) {}
