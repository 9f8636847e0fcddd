/*
 * Declares the order service's clients for failed notifications, the service version and a named
 * user's addresses. apiClass builds each class from the shared package and a table that gives
 * every operation its HTTP method, path, parameters and, in places, the kind of answer it expects.
 */
import { Injectable } from '@angular/core';
import { bytes, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { get, post } from '../frame/operation';
import { optionalQuery, textPath } from '../frame/parameters';
import { pyxPackage } from './package';

/** Customer notifications that the service failed to deliver. */
@Injectable({ providedIn: 'root' })
export class AdminFailedNotifications extends apiClass(pyxPackage, {
  getFailedNotifications: get('/admin/failed-notifications', [
    optionalQuery<string>('status'),
    optionalQuery<string>('entityType'),
    optionalQuery<string>('notificationType'),
  ]),
  resend: post('/admin/failed-notifications/{id}/resend', [textPath('id')], noAccept),
}) {}

@Injectable({ providedIn: 'root' })
export class System extends apiClass(pyxPackage, {
  getVersion: get('/system/version', [], bytes('*/*')),
}) {}

/**
 * Takes the user name in the path, where MeUser in customer.ts has the fixed segment me.
 */
@Injectable({ providedIn: 'root' })
export class Users extends apiClass(pyxPackage, {
  getUserAddresses: get('/admin/users/{username}/addresses', [textPath('username')]),
}) {}
