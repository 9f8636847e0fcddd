import { deploymentSettings } from './deployment-settings';
import type { Environment } from './environment.types';

/** The desktop shell signs the user in and talks to the cloud itself, so the pages need no servers. */
export const desktopEnvironment: Environment = {
  ...deploymentSettings,
  production: true,
  environment: 'desktop-production',
  useAuthInterceptor: true,
  title: 'TARVOLA Desktop',
  username: '',
  desktop: true,
  mobile: false,
  baseRef: './',
  gmak: true,
  keycloakUrl: '',
  keycloakRealm: '',
  keycloakClientId: '',
  backendHost: '',
  myQuillmarkUrl: '',
};
