/*
 * Declares the invoicing service's endpoints as injectable classes, one for each resource, which
 * `apiClass` builds on the shared `invoicingPackage`. An operation is one table entry: a path,
 * then its parameters, then in one case an argument for the answer. Every entry is a GET, even
 * those whose paths assign an invoice or undo that, so the verb does not tell a read from a
 * change.
 */
import { Injectable } from '@angular/core';
import { noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, withQueryOrder } from '../frame/operation';
import { optionalQuery, query, type QueryValue } from '../frame/parameters';
import { invoicingPackage } from './package';

/**
 * Fixes the value type and leaves the name open: `listFilter('idFilter')` is the same call as
 * `optionalQuery<readonly QueryValue[]>('idFilter')`.
 */
const listFilter = optionalQuery<readonly QueryValue[]>;

@Injectable({ providedIn: 'root' })
export class Article extends apiClass(invoicingPackage, {
  getPyxArticles: get('/articles'),
}) {}

@Injectable({ providedIn: 'root' })
export class Contact extends apiClass(invoicingPackage, {
  getContacts: get('/contact', [optionalQuery<string>('searchString')]),
}) {}

@Injectable({ providedIn: 'root' })
export class Country extends apiClass(invoicingPackage, {
  getCountries: get('/country', [optionalQuery<string>('searchString')]),
}) {}

@Injectable({ providedIn: 'root' })
export class Customer extends apiClass(invoicingPackage, {
  getCustomers: get('/customer', [
    listFilter('customerRefNoFilter'),
    listFilter('contactIdFilter'),
    listFilter('countryFilter'),
  ]),
}) {}

/**
 * `getUnassignedAirtimeInvoices` names its three query parameters twice, in different orders:
 * `withQueryOrder` starts with `documentIdStartsWith`, the parameter list with `afterInstant`.
 * Renaming one means changing both lists.
 */
@Injectable({ providedIn: 'root' })
export class Invoice extends apiClass(invoicingPackage, {
  assignInvoiceToPaymentAccount: get('/invoice/assign-invoice', [query('documentId')]),
  getUnassignedAirtimeInvoices: withQueryOrder(
    ['documentIdStartsWith', 'afterInstant', 'customerRefNo'],
    get('/invoice/get-unassigned-airtime-invoices', [
      query('afterInstant'),
      query('customerRefNo'),
      optionalQuery('documentIdStartsWith'),
    ]),
  ),
  unassignInvoiceToPaymentAccount: get('/invoice/unassign-invoice', [query('documentId')], noAccept),
}) {}

/** Correspondence documents. */
@Injectable({ providedIn: 'root' })
export class Schriftverkehr extends apiClass(invoicingPackage, {
  get: get('/schriftverkehr', [
    listFilter('documentIdStartsWithFilter'),
    listFilter('formularTypeFilter'),
    listFilter('companyFilter'),
    optionalQuery('fixedFilter'),
    listFilter('idFilter'),
  ]),
}) {}

/** The line items of correspondence documents. */
@Injectable({ providedIn: 'root' })
export class Warenpositionen extends apiClass(invoicingPackage, {
  get: get('/warenposition', [
    query<readonly QueryValue[]>('schriftverkehrFilter'),
    query<readonly QueryValue[]>('articleNoFilter'),
  ]),
}) {}
