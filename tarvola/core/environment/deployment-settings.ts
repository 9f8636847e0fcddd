/*
 * Merges built-in defaults with the values that env.js has put on the global object. This happens
 * once, when the module is first evaluated, so later changes to env have no effect.
 */
import { defaultMapScriptHost } from '#common/map-script-host';
import type { DeploymentSettings } from './environment.types';

/**
 * Only a var declaration makes env visible as a property of globalThis.
 */
declare global {
  /** Set by `assets/env.js`, which the index page loads first. */
  var env: Partial<DeploymentSettings> | undefined;
}

/**
 * The spread comes last so that given values win, even empty strings; an undefined env leaves the
 * defaults.
 */
export const deploymentSettings: DeploymentSettings = {
  keycloakUrl: '',
  keycloakRealm: '',
  keycloakClientId: '',
  backendHost: '',
  myQuillmarkUrl: 'https://my.quillmark.example',
  esriClientId: '',
  esriPortalUrl: '',
  esriBasemapStylesUrl: '',
  mapTilesUrl: '',
  makerUrl: 'www.quillmark.example',
  helpUrl: 'https://www.quillmark.example',
  supportEmail: 'support@quillmark.example',
  permissionRequestFallbackEmail: 'support@quillmark.example',
  legalSiteUrl: 'https://company.quillmark.example',
  installerHost: 'https://downloads.quillmark.example',
  mapScriptHost: defaultMapScriptHost,
  movebankUrl: 'https://www.movebank.org',
  esriHelpUrl: 'https://doc.arcgis.com/en/velocity/',
  arcgisOnlineDomain: 'arcgis.com',
  ...globalThis.env,
};
