import type { HttpInterceptorFn } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import { RoadService } from '#web/core/bridge/road.service';
import { currentlyLoggedInUserKey } from '#web/core/storage/storage-version';

/** A phone shell that runs a backend inside the page sets that up here. Ours is ready once somebody is signed in. */
@Injectable({ providedIn: 'root' })
export class MobileBackendService {
  private readonly road = inject(RoadService);

  readonly isReady = signal(false);

  async set(): Promise<void> {}

  /** Skips the login when the shell has kept the last user signed in. */
  async start(): Promise<void> {
    if (localStorage.getItem(currentlyLoggedInUserKey) === null) return;
    const user = this.road.phone?.user?.get?.().pipe(catchError(() => of(undefined)));
    if (user && (await firstValueFrom(user))) this.isReady.set(true);
  }
}

export const mobileHttpInterceptor: HttpInterceptorFn | undefined = undefined;
