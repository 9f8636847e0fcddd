/*
 * Describes the administrators' order endpoints in two classes on the same `pyxPackage`: one for
 * paths under `/admin/orders`, the other for those under `/bff/web/admin/orders`. Both have a
 * `getOrdersByFilter` with the same parameters, so the class that a caller injects decides which
 * endpoint answers. Parameters that recur are constants placed in the operations' lists.
 */
import { Injectable } from '@angular/core';
import { list } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, patch, post, put } from '../frame/operation';
import { body, int32Path, optionalQuery, query, textPath } from '../frame/parameters';
import { pyxPackage } from './package';

/**
 * Limits the `{orderStatus}` part of the path in `getOrdersByAnyContactAndStatus`, its one use.
 * `ALL` and `ALL_UNRESOLVED` are accepted in the same place as the single states. Being a type, it
 * is gone at run time and does not check a value that comes from outside.
 */
type OrderStatus =
  | 'CREATED'
  | 'ASSIGNED_TO_CUSTOMER'
  | 'SUBMITTED'
  | 'IN_PRODUCTION'
  | 'PACKED'
  | 'SHIPPED'
  | 'CANCELED'
  | 'ALL'
  | 'ALL_UNRESOLVED';

/** An order, as far as the application reads it. */
interface OrderSummary {
  /** The process id. */
  fakturaId?: string;
}

/**
 * Only `BffAdminPyxWeb` uses it; no path in `AdminOrders` contains `{orderId}`.
 */
const orderId = textPath('orderId');
/**
 * Paging is optional and travels in the query even where the filter itself is the body of a POST,
 * as in `getOrdersByFilter`.
 */
const page = optionalQuery<number>('page');
const size = optionalQuery<number>('size');

/**
 * `getOrdersByFakturaIdContains` alone states the type of its answer, a list of `OrderSummary`;
 * reading another field of these orders means adding it to that interface. Its path speaks of a
 * process id and its query of `fakturaIdSubstring`, which are the same id.
 */
@Injectable({ providedIn: 'root' })
export class AdminOrders extends apiClass(pyxPackage, {
  getBatchOrders: get('/admin/orders/get-batch-orders', [query<readonly string[]>('configurationStatuses')]),
  getNamesByConfigIds: get('/admin/orders/getNamesByConfigIds', [query<readonly string[]>('configIds')]),
  getOrderByFakturaIdAndOfferNumberAndConfigNo: get(
    '/admin/orders/fakturaId/{fakturaId}/offerNumber/{offerNumber}/configNo/{configNo}',
    [textPath('fakturaId'), textPath('offerNumber'), int32Path('configNo')],
  ),
  getOrdersByConfigIds: get('/admin/orders/byConfigIds', [query<readonly string[]>('configIds')]),
  // The service spells this path so.
  getOrdersByConfigStatuses: get('/admin/orders/byConfigStatues', [query<readonly string[]>('configurationStatuses')]),
  getOrdersByDeviceAllocations: post('/admin/orders/get-by-device-allocations', [body('deviceIdDto')]),
  getOrdersByFakturaIdContains: get(
    '/admin/orders/byProcessIdContains',
    [query<string>('fakturaIdSubstring')],
    list<OrderSummary>(),
  ),
  getOrdersByFilter: post('/admin/orders', [body('orderDto'), page, size, optionalQuery<string>('anyContainsSearch')]),
  getOrdersContainingCanceledConfigurationsWithCancellationNotConfirmed: get(
    '/admin/orders/byConfigCanceledAndCancellationNotConfirmed',
  ),
  getOrdersContainingConfigurationWithProductionStoppedAndCancellationNotConfirmed: get(
    '/admin/orders/byConfigProductionStoppedAndCancellationNotConfirmed',
  ),
  reportDeviceStatusChange: post('/admin/orders/report-device-status-change', [body('requestBody')]),
}) {}

/** The administrators' order views, with comments and history. */
@Injectable({ providedIn: 'root' })
export class BffAdminPyxWeb extends apiClass(pyxPackage, {
  addOrderComment: post('/bff/web/admin/orders/{orderId}/order-comments', [orderId, body('addOrderCommentRequest')]),
  applyToAll: patch('/bff/web/admin/orders/{orderId}/items/{orderItemId}/orderItemConfigurations', [
    orderId,
    int32Path('orderItemId'),
    body('applyToAllRequestDto'),
  ]),
  deleteOrderComment: del('/bff/web/admin/orders/{orderId}/order-comments/{commentId}', [
    orderId,
    textPath('commentId'),
  ]),
  editOrderComment: put('/bff/web/admin/orders/{orderId}/order-comments/{commentId}', [
    orderId,
    textPath('commentId'),
    body('editOrderCommentRequest'),
  ]),
  generatePR: post('/bff/web/admin/orders/pr-preview', [body('generatePrDto')]),
  getOrderHistory: get('/bff/web/admin/orders/{orderId}/history', [orderId]),
  getOrdersByAnyContactAndStatus: get('/bff/web/admin/orders/contact/{contactEmail}/status/{orderStatus}', [
    textPath('contactEmail'),
    textPath<OrderStatus>('orderStatus'),
    page,
    size,
  ]),
  getOrdersByFilter: post('/bff/web/admin/orders', [
    body('orderDto'),
    page,
    size,
    optionalQuery<string>('anyContainsSearch'),
  ]),
  getOrdersByMultiSelectFilter: post('/bff/web/admin/orders/search', [body('orderFilterRequestDto'), page, size]),
  getProcessIdStrings: get('/bff/web/admin/orders/process-id-strings', [optionalQuery<string>('processIdSubstring')]),
}) {}
