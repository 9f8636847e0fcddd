/*
 * Signs the user in before the application starts. Keycloak comes first, because the Esri step
 * depends on whether the user is logged in.
 */
import { inject } from '@angular/core';
import { AuthService } from '#web/core/auth/auth.service';
import { isPublicPagePath } from '#web/core/auth/public-pages';
import { environment } from '#web/core/environment/environment';
import { EsriAuthService } from '#web/map/esri/auth/esri-auth.service';

/**
 * Returns a function, so that nothing starts until it is called.
 */
export function initializeKeycloak(auth: AuthService): () => Promise<boolean> {
  return () =>
    auth.init({
      config: {
        url: environment.keycloakUrl,
        realm: environment.keycloakRealm,
        clientId: environment.keycloakClientId,
      },
      loadUserProfileAtStartUp: true,
      initOptions: {
        onLoad: 'check-sso',
        silentCheckSsoRedirectUri: `${location.origin}/assets/silent-check-sso.html`,
        checkLoginIframe: true,
        logoutMethod: 'GET',
      },
    });
}

/** Runs before the first page is shown; a failure stops the start. */
export async function signInAtStartUp(): Promise<void> {
  if (isPublicPagePath(location.pathname)) return;
  // Both services are injected before the first await, as the injection context is gone after it.
  const auth = inject(AuthService);
  const esriAuth = inject(EsriAuthService);
  await initializeKeycloak(auth)();

  if (!esriAuth.available) return;
  // The desktop skips the redirect code. Elsewhere a handled code makes loading the stored session
  // unnecessary.
  const hasJustSignedIn = !environment.desktop && (await esriAuth.handleRedirectCode());
  if (!hasJustSignedIn && auth.isLoggedIn()) await esriAuth.loadSession();
}
