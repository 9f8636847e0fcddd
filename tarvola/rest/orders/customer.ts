/*
 * Declares the order and return operations that the customer pages call, as tables from which
 * apiClass builds injectable classes. The parameter constants are shared between the tables, so a
 * placeholder is described once and used wherever its path needs it. The operation registry
 * imports this module as a namespace and reads owner and operations from each export; anything
 * exported here therefore has to be an api class, and helpers stay unexported. Two configuration
 * updates in BffPyxWeb also take an If-Match header, which in HTTP makes a change conditional on
 * the entity tag.
 */
import { Injectable } from '@angular/core';
import { file, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, flag, header, int32Path, optionalQuery, query, textPath } from '../frame/parameters';
import { pyxPackage } from './package';

/**
 * The name has to equal the placeholder in the templates: textPath('orderId') belongs to
 * {orderId}. Renaming one without the other would leave the placeholder unfilled.
 */
const orderId = textPath('orderId');
/**
 * Unlike the other three path parameters here, this one is declared as a 32-bit integer and not as
 * text.
 */
const orderItemId = int32Path('orderItemId');
const orderConfigurationId = textPath('orderConfigurationId');
/**
 * Under /rmas/{rmaId} itself there is only a DELETE and a PUT. A GET of
 * /rmas/download-shipping-instructions therefore can't be mistaken for a return whose id is that
 * last segment.
 */
const rmaId = textPath('rmaId');

/** The customers' order views: orders, their items and the items' configurations. */
@Injectable({ providedIn: 'root' })
export class BffPyxWeb extends apiClass(pyxPackage, {
  createOrderItemConfiguration: post('/bff/web/orders/{orderId}/items/{orderItemId}/configurations', [
    orderId,
    orderItemId,
    body('pyxOrderItemConfigurationDto'),
  ]),
  deleteOrderItemConfiguration: del(
    '/bff/web/orders/{orderId}/items/{orderItemId}/configurations/{orderConfigurationId}',
    [orderId, orderItemId, orderConfigurationId],
  ),
  getConfigurationOverview: post('/bff/web/orders/config-overview', [
    query<readonly string[]>('articles'),
    body('formDataDto'),
  ]),
  getOrderById: get('/bff/web/orders/{orderId}', [orderId]),
  getOrdersByFilter: post('/bff/web/orders', [
    body('orderDto'),
    optionalQuery<number>('page'),
    optionalQuery<number>('size'),
  ]),
  updateOrder: put('/bff/web/orders/{orderId}', [orderId, body('pyxOrderDto'), flag('sendNotification')]),
  updateOrderItemByPosition: put('/bff/web/orders/{orderId}/items/{orderItemId}', [
    orderId,
    orderItemId,
    body('pyxOrderItemDto'),
  ]),
  updateOrderItemConfiguration: put(
    '/bff/web/orders/{orderId}/items/{orderItemId}/configurations/{orderConfigurationId}',
    [
      header('ifMatch', 'If-Match'),
      orderId,
      orderItemId,
      orderConfigurationId,
      body('pyxOrderItemConfigurationDto'),
      flag('sendNotification'),
    ],
  ),
  updateOrderItemConfigurationFormData: put(
    '/bff/web/orders/{orderId}/items/{orderItemId}/configurations/{orderConfigurationId}/form-data',
    [header('ifMatch', 'If-Match'), orderId, orderItemId, orderConfigurationId, body('formDataDto')],
  ),
}) {}

/**
 * Adding and removing a favourite share one path and differ only in the method, POST against
 * DELETE, so a lookup has to compare both.
 */
@Injectable({ providedIn: 'root' })
export class ConfigTemplatesCustomer extends apiClass(pyxPackage, {
  addFavoriteConfig: post('/bff/web/config-templates/favorites/{configId}', [textPath('configId')], noAccept),
  getConfigTemplates: get('/bff/web/config-templates', [
    optionalQuery<string>('animalSpecies'),
    optionalQuery<string>('search'),
    optionalQuery<number>('limit'),
  ]),
  getFavoriteConfigs: get('/bff/web/config-templates/favorites'),
  removeFavoriteConfig: del('/bff/web/config-templates/favorites/{configId}', [textPath('configId')], noAccept),
}) {}

/**
 * Needs no argument, because the path names the user as me.
 */
@Injectable({ providedIn: 'root' })
export class MeUser extends apiClass(pyxPackage, {
  getUserAddresses: get('/users/me/addresses'),
}) {}

/**
 * The path is the one of the configuration updates in BffPyxWeb without the /bff/web prefix.
 * Templates match whole paths, so the two are never confused.
 */
@Injectable({ providedIn: 'root' })
export class OrderItemConfigurations extends apiClass(pyxPackage, {
  getById: get('/orders/{orderId}/items/{orderItemId}/configurations/{orderConfigurationId}', [
    orderId,
    orderItemId,
    orderConfigurationId,
  ]),
}) {}

/**
 * Reading works on the whole item, while writing addresses one configuration of it and therefore
 * needs orderConfigurationId as well.
 */
@Injectable({ providedIn: 'root' })
export class OrderItemDevices extends apiClass(pyxPackage, {
  getDevices: get('/orders/{orderId}/items/{orderItemId}/devices', [orderId, orderItemId]),
  setConfigurationDevices: put('/orders/{orderId}/items/{orderItemId}/configurations/{orderConfigurationId}/devices', [
    orderId,
    orderItemId,
    orderConfigurationId,
    body('configurationDeviceDto'),
  ]),
}) {}

@Injectable({ providedIn: 'root' })
export class OrderItems extends apiClass(pyxPackage, {
  getOrderItemByPosition: get('/orders/{orderId}/items/{orderItemId}', [orderId, orderItemId]),
}) {}

/**
 * The filter travels as the body of a POST, while page and size go into the query and may be left
 * out. BffPyxWeb has operations of the same two names under /bff/web, so the class decides which
 * endpoint is called.
 */
@Injectable({ providedIn: 'root' })
export class Orders extends apiClass(pyxPackage, {
  getOrderById: get('/orders/{orderId}', [orderId]),
  getOrdersByFilter: post('/orders', [body('orderDto'), optionalQuery<number>('page'), optionalQuery<number>('size')]),
}) {}

/** The customers' own device returns. */
@Injectable({ providedIn: 'root' })
export class RmaCustomer extends apiClass(pyxPackage, {
  addRma: post('/rmas', [body('customerRmaSubmission')]),
  deleteRma: del('/rmas/{rmaId}', [rmaId], noAccept),
  downloadAttachment: get('/rmas/{rmaId}/download-attachment', [rmaId, query<string>('filename')], file()),
  downloadShippingInstructions: get('/rmas/download-shipping-instructions', [], file('application/pdf')),
  downloadSummary: get('/rmas/{rmaId}/download-summary', [rmaId], file('application/pdf')),
  editRma: put('/rmas/{rmaId}', [rmaId, query<boolean>('editAttachments'), body('customerRmaSubmission')]),
  getRmas: get('/rmas'),
}) {}
