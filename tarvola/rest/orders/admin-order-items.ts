/*
 * Describes the administrators' endpoints for the contents of an order: item configurations and
 * their batch comments, configuration templates, and the devices allocated to an item. Each class
 * is a table that `apiClass` turns into an injectable on `pyxPackage`. An entry joins a path
 * template with its parameters, and each placeholder in braces has a path parameter of the same
 * name.
 */
import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, int32Path, optionalQuery, query, textPath } from '../frame/parameters';
import { pyxPackage } from './package';

const orderId = textPath('orderId');
/**
 * The one id here that is built as a 32-bit integer; the others are text.
 */
const orderItemId = int32Path('orderItemId');
/**
 * Fits only paths that contain `{orderItemConfigurationId}`. `patchOrderItemConfiguration` has
 * `{orderConfigurationId}` in its path and so declares a parameter of its own.
 */
const orderItemConfigurationId = textPath('orderItemConfigurationId');

/**
 * POST does not imply a change here: `getDropOffTypes` and `getHistory` use it to send their input
 * as a body. `patchOrderItemConfiguration` names the fields to remove in a query, apart from the
 * patch in the body.
 */
@Injectable({ providedIn: 'root' })
export class AdminOrderItemConfigurations extends apiClass(pyxPackage, {
  addBatchComment: post('/admin/order-item-configurations/{orderItemConfigurationId}/batch-comments', [
    orderItemConfigurationId,
    body('batchCommentInput'),
  ]),
  confirmChanges: post(
    '/admin/order-item-configurations/{orderItemConfigurationId}/confirm-changes',
    [orderItemConfigurationId, body('requestBody')],
    noAccept,
  ),
  deleteBatchComment: del('/admin/order-item-configurations/{orderItemConfigurationId}/batch-comments/{commentId}', [
    orderItemConfigurationId,
    textPath('commentId'),
  ]),
  editBatchComment: put('/admin/order-item-configurations/{orderItemConfigurationId}/batch-comments/{commentId}', [
    orderItemConfigurationId,
    textPath('commentId'),
    body('batchCommentInput'),
  ]),
  exportDssModel: post('/admin/order-item-configurations/export-dss-model', [body('requestBody')]),
  getDropOffTypes: post('/admin/order-item-configurations/get-drop-off-types', [body('requestBody')]),
  getHistory: post('/admin/order-item-configurations/get-history', [
    query<boolean>('includeOnlyProductionStopped'),
    query<boolean>('includeOnlyUnconfirmed'),
    body('requestBody'),
  ]),
  getOrderItemConfigurationsByPaymentAccount: get('/admin/order-item-configurations', [query('paymentAccountId')]),
  patchOrderItemConfiguration: patch('/admin/order-item-configurations/{orderConfigurationId}', [
    textPath('orderConfigurationId'),
    body('orderItemConfigurationPatchDto'),
    optionalQuery<readonly string[]>('fieldsToRemove'),
  ]),
}) {}

@Injectable({ providedIn: 'root' })
export class ConfigTemplatesAdmin extends apiClass(pyxPackage, {
  getConfigTemplates: get('/bff/web/admin/config-templates', [
    optionalQuery<string>('assignedCustomer'),
    optionalQuery<string>('animalSpecies'),
    optionalQuery<string>('search'),
    optionalQuery<number>('limit'),
  ]),
}) {}

/**
 * Devices are allocated to one item of one order, so all four paths need both ids.
 */
@Injectable({ providedIn: 'root' })
export class OrderDeviceAllocationAdmin extends apiClass(pyxPackage, {
  allocateDevices: post('/admin/orders/{orderId}/items/{orderItemId}/devices/allocate', [
    orderId,
    orderItemId,
    body('allocateDevice'),
  ]),
  getAllocatableDevices: get('/admin/orders/{orderId}/items/{orderItemId}/devices/allocatable', [orderId, orderItemId]),
  getAllocatedDevices: get('/admin/orders/{orderId}/items/{orderItemId}/devices', [orderId, orderItemId]),
  releaseDevices: post('/admin/orders/{orderId}/items/{orderItemId}/devices/release', [
    orderId,
    orderItemId,
    body('releaseDevice'),
  ]),
}) {}
