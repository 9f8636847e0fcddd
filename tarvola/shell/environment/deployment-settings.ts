import type { DeploymentSettings } from './environment.types';

declare global {
  /** Set by a deployment's copy of `assets/env.template`, or by the host before the page's scripts run. */
  var env: Partial<DeploymentSettings> | undefined;
}

export const deploymentSettings: DeploymentSettings = {
  keycloakUrl: '',
  keycloakRealm: '',
  keycloakClientId: '',
  backendHost: '',
  myQuillmarkUrl: '',
  esriClientId: '',
  esriPortalUrl: '',
  makerUrl: 'www.quillmark.example',
  ...globalThis.env,
};
