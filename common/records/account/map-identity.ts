export interface EsriExchangeRequestDto {
  /** The authorisation code from the portal's redirect. */
  code: string;
  redirectUri: string;
}

export interface EsriAccessTokenDto {
  accessToken: string;
  expiresAt: string;
}

export interface EsriSessionDto {
  authenticated: boolean;
  username?: string;
  expiresAt?: string;
  baseTileAccess?: boolean;
}

export interface MapKeyDto {
  /** The map script's key, scrambled. */
  k: string;
}
