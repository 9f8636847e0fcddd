import type { HttpInterceptorFn } from '@angular/common/http';
import { Injectable, type Signal } from '@angular/core';

// A phone shell that runs a backend inside the page replaces this file in its build. Ours has none to start.

@Injectable({ providedIn: 'root' })
export class MobileBackendService {
  readonly isReady?: Signal<boolean>;

  async set(): Promise<void> {}

  async start(): Promise<void> {}
}

export const mobileHttpInterceptor: HttpInterceptorFn | undefined = undefined;
