/*
 * Chooses for each backend call of the ArcGIS features whether it goes through the host's shell or
 * over REST, and passes the answer on unchanged. Project calls and identity calls choose
 * separately, because they accept different shells. The class keeps no state of its own: the road
 * is looked up anew at each call.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { EsriProjectDto } from '#common/records/account/forwarding';
import type { EsriAccessTokenDto, EsriExchangeRequestDto, EsriSessionDto } from '#common/records/account/map-identity';
import { RoadService } from '#web/core/bridge/road.service';
import * as userApi from '#web/rest/user/user-api';
import * as webApi from '#web/rest/web/web-api';

/** The backend calls of the ArcGIS features. The identity calls never go through the phone shell. */
@Injectable({ providedIn: 'root' })
export class EsriRestService {
  private readonly road = inject(RoadService);
  private readonly project = inject(webApi.ESRI);
  private readonly identity = inject(userApi.ESRIIdentity);

  /**
   * A shell that offers no esri calls is treated like no shell at all, and the call goes over
   * REST.
   */
  private get projectRoad() {
    return this.road.bridge?.esri ?? this.project;
  }

  /**
   * Asks for the desktop in particular rather than for any bridge; every other host takes the REST
   * client.
   */
  private get identityRoad() {
    return this.road.desktop?.esriIdentity ?? this.identity;
  }

  /**
   * An undefined project means that none is set up.
   */
  getEsriProject(): Observable<EsriProjectDto | undefined> {
    return this.projectRoad.getEsriProject();
  }

  addEsriProject(url: string): Observable<EsriProjectDto> {
    return this.projectRoad.addEsriProject(url);
  }

  changeEsriProjectUrl(url: string): Observable<EsriProjectDto> {
    return this.projectRoad.changeEsriProjectUrl(url);
  }

  deleteEsriProject(): Observable<unknown> {
    return this.projectRoad.deleteEsriProject();
  }

  addDeviceToEsriProject(deviceId: number): Observable<EsriProjectDto> {
    return this.projectRoad.addDeviceToEsriProject(deviceId);
  }

  deleteDeviceFromEsriProject(deviceId: number): Observable<EsriProjectDto> {
    return this.projectRoad.deleteDeviceFromEsriProject(deviceId);
  }

  /** Opens the desktop's sign-in window; nothing in the other hosts. */
  authorize(authorizeUrl: string, redirectUri: string): Observable<string | undefined> | undefined {
    // Outside the desktop the result is undefined itself, not an observable that yields undefined,
    // so a caller has to check it before subscribing.
    return this.road.desktop?.esriIdentity.authorize(authorizeUrl, redirectUri);
  }

  exchange(request: EsriExchangeRequestDto): Observable<EsriAccessTokenDto> {
    return this.identityRoad.exchange(request);
  }

  /**
   * Uses the same road as the exchange, the token and the deletion, so one host does not mix two
   * roads for a session.
   */
  getSession(): Observable<EsriSessionDto> {
    return this.identityRoad.getSession();
  }

  deleteSession(): Observable<unknown> {
    return this.identityRoad.deleteSession();
  }

  getAccessToken(): Observable<EsriAccessTokenDto> {
    return this.identityRoad.getAccessToken();
  }
}
