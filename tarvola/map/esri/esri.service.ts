import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { defer, map, type Observable, tap } from 'rxjs';
import type { EsriProjectDto } from '#common/records/account/forwarding';
import { reloadable } from '#web/core/requests/reloadable';
import { runNow } from '#web/core/requests/run-now';
import { EsriRestService } from './esri-rest.service';

type Project = EsriProjectDto | undefined;

/** The ArcGIS address to which the cloud forwards the user's data, and the collars whose data goes there. */
@Injectable({ providedIn: 'root' })
export class EsriService {
  private readonly transport = inject(EsriRestService);

  readonly esri = reloadable<Project>(() => this.transport.getEsriProject(), undefined);
  readonly url = computed(() => this.esri()?.url);
  readonly deviceIds = computed(() => this.esri()?.deviceIds);
  /** Until another address arrives. Without one, there is nothing else to show. */
  readonly isUrlInputFieldInEditMode = linkedSignal(() => !this.url());

  load(): void {
    this.esri.load();
  }

  /** Sent on subscription. */
  addCollar(deviceId: number): Observable<Project> {
    return this.take(defer(() => this.transport.addDeviceToEsriProject(deviceId)));
  }

  /** Sent on subscription. */
  removeCollar(deviceId: number): Observable<Project> {
    return this.take(defer(() => this.transport.deleteDeviceFromEsriProject(deviceId)));
  }

  addUrl(url: string): void {
    runNow(this.take(this.transport.addEsriProject(url)));
  }

  editUrl(url: string): void {
    runNow(this.take(this.transport.changeEsriProjectUrl(url)));
  }

  remove(): void {
    runNow(this.take(this.transport.deleteEsriProject().pipe(map(() => undefined))));
  }

  private take(answer: Observable<Project>): Observable<Project> {
    return answer.pipe(tap((project) => this.esri.set(project)));
  }
}
