/*
 * Declares the web package's operations on users and on payment accounts for airtime. Users works
 * without any id in its paths, while most payment operations put the account's id there. The
 * answers differ in form: JSON for records, text for the e-mail address and the CSV exports, and
 * bytes for the PDF.
 */
import { Injectable } from '@angular/core';
import type { UserDto } from '#common/records/account/user';
import { bytes, json, noAccept, text } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, int32Path, query, textPath } from '../frame/parameters';
import { webPackage } from './package';

/**
 * None of these calls takes a user id. getUser and editUser both answer with one UserDto, and
 * getMyEmail reads plain text instead of JSON.
 */
@Injectable({ providedIn: 'root' })
export class Users extends apiClass(webPackage, {
  amIAdmin: get('/rest/am-i-admin', [], json<boolean>()),
  createUser: post('/rest/users', [], noAccept),
  editUser: put('/rest/users', [body<Partial<UserDto>>('userAccountDto')], json<UserDto>()),
  getMyEmail: get('/rest/my-email', [], text('text/plain')),
  getUser: get('/rest/users', [], json<UserDto>()),
}) {}

/**
 * An int32 number that fills {accountId}; the e-mail address in the delete-role path is text.
 */
const accountId = int32Path('accountId');
/**
 * The const assertion keeps this a tuple of two, so its order and types survive a spread.
 * exportAirtimeCost spreads it and adds one more, giving three arguments: account, transaction,
 * withDeviceConnections.
 */
const transaction = [accountId, query('transactionId')] as const;

/** The payment accounts for device airtime. */
@Injectable({ providedIn: 'root' })
export class PaymentInformation extends apiClass(webPackage, {
  getPaymentAccounts: get('/payment/accounts'),
  getAirtimeDevices: get('/payment/devices', [query('paymentAccountId')]),
  getDeviceCost: get('/payment/{accountId}/device-cost', transaction),
  getDeviceConnections: get('/payment/{accountId}/device-connections', [accountId, query('deviceCalculationId')]),
  exportAirtimeCost: get(
    '/payment/{accountId}/export-airtime-cost',
    [...transaction, query<boolean>('withDeviceConnections')],
    bytes('application/pdf'),
  ),
  exportAirtimeCostCsvOverview: get(
    '/payment/{accountId}/export-airtime-cost-csv-overview',
    transaction,
    text('text/csv'),
  ),
  exportAirtimeCostCsvDeviceConnections: get(
    '/payment/{accountId}/export-airtime-cost-csv-device-connections',
    transaction,
    text('text/csv'),
  ),
  addViewerOrFinancialToPaymentAccount: post(
    '/payment/account/{accountId}/add-role',
    [accountId, query<'VIEWER' | 'FINANCIAL'>('role'), body('body')],
    noAccept,
  ),
  deleteViewerOrFinancialToPaymentAccount: del(
    '/payment/account/{accountId}/delete-role/{email}',
    [accountId, textPath('email')],
    noAccept,
  ),
}) {}
