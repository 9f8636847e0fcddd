/*
 * Declares the operations behind the map: the user's ArcGIS session and the virtual fences.
 * ESRIIdentity exchanges a request for an access token, and can later read the session, fetch a
 * token or delete the session. VirtualFence lists, adds, edits, deletes and looks up fences. Both
 * go through userPackage and share no other state.
 */
import { Injectable } from '@angular/core';
import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '#common/records/account/map-identity';
import { json, noAccept } from '../frame/answers';
import { apiClass } from '../frame/api-class';
import { del, get, post, put } from '../frame/operation';
import { body, int64Path } from '../frame/parameters';
import { userPackage } from './package';

/** The user's ArcGIS session, which the backend keeps. */
@Injectable({ providedIn: 'root' })
export class ESRIIdentity extends apiClass(userPackage, {
  exchange: post(
    '/esri/exchange',
    [body<EsriExchangeRequestDto>('esriExchangeRequestDto')],
    json<EsriAccessTokenDto>(),
  ),
  getSession: get('/esri/session', [], json<EsriSessionDto>()),
  deleteSession: del('/esri/session', [], noAccept),
  getAccessToken: get('/esri/token', [], json<EsriAccessTokenDto>()),
  getFeatureLayers: get('/esri/feature-layers'),
}) {}

/**
 * Adding and editing send a body of the same name, and editing takes the fence's id before it. The
 * lookup is a POST because its coordinates travel in the body.
 */
@Injectable({ providedIn: 'root' })
export class VirtualFence extends apiClass(userPackage, {
  getVirtualFences: get('/virtual-fences'),
  addVirtualFence: post('/virtual-fences', [body('virtualFenceAddDto')], noAccept),
  editVirtualFence: put('/virtual-fences/{id}', [int64Path('id'), body('virtualFenceAddDto')], noAccept),
  deleteVirtualFence: del('/virtual-fences/{id}', [int64Path('id')], noAccept),
  findVirtualFence: post('/virtual-fences/find-virtual-fence', [body('virtualFenceCoordinatesDto')]),
}) {}
