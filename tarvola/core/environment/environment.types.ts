/** The values that differ from one deployment to the next. */
export interface DeploymentSettings {
  readonly keycloakUrl: string;
  readonly keycloakRealm: string;
  readonly keycloakClientId: string;
  /** Prefix of relative REST paths. */
  readonly backendHost: string;
  /** Target of the header's app switcher. */
  readonly myQuillmarkUrl: string;
  /** ArcGIS sign-in is offered only when this is set. */
  readonly esriClientId: string;
  readonly esriPortalUrl: string;
  /** Where the styles of the ArcGIS base maps lie, with a closing slash; empty for ArcGIS Online. */
  readonly esriBasemapStylesUrl: string;
  /**
   * A tile service in place of the map provider's script: an address with `{type}` (satellite, hybrid, roadmap or
   * terrain), `{z}`, `{x}` and `{y}`.
   */
  readonly mapTilesUrl: string;
  /** The maker's web address, as exported documents name it. */
  readonly makerUrl: string;
  /** The site that holds the help pages. */
  readonly helpUrl: string;
  readonly supportEmail: string;
  /** Named as the recipient of a permission request when no owner of the item is known. */
  readonly permissionRequestFallbackEmail: string;
  /** The maker's site that carries the legal notice. */
  readonly legalSiteUrl: string;
  /** Where the desktop installers lie. */
  readonly installerHost: string;
  /** Host of the map provider's script; empty for maps without a ground. */
  readonly mapScriptHost: string;
  readonly movebankUrl: string;
  readonly esriHelpUrl: string;
  readonly arcgisOnlineDomain: string;
}

/** What a build fixes about its host and its servers. */
export interface Environment extends DeploymentSettings {
  readonly production: boolean;
  /** Name of the build; "staging", "local" or "dev" in it marks a development build. */
  readonly environment: string;
  /** A fixed user takes the place of the identity-server login. */
  readonly useAuthInterceptor: boolean;
  readonly title: string;
  /** Name of the fixed user. */
  readonly username: string;
  readonly desktop: boolean;
  readonly mobile: boolean;
  /** Prefix of asset addresses. */
  readonly baseRef: string;
  /** Load the map script at start. */
  readonly gmak: boolean;
}
