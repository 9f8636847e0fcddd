/*
 * Makes host addresses from the environment injectable. The factories supply defaults, so the
 * tokens resolve without a provider and can still be overridden.
 */
import { InjectionToken } from '@angular/core';
import { environment } from './environment';

/** What is put before relative REST paths. */
export const BACKEND_HOST = new InjectionToken<string>('Backend Host', { factory: () => environment.backendHost });

/**
 * Defaults to the same address as BACKEND_HOST but can be overridden separately.
 */
export const MOBILE_BACKEND_HOST = new InjectionToken<string>('MOBILE_BACKEND_HOST', {
  factory: () => environment.backendHost,
});

export const MOBILE_AUTH_HOST = new InjectionToken<string>('MOBILE_AUTH_HOST', {
  factory: () => environment.keycloakUrl,
});
