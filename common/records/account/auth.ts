export interface LoginDto {
  username: string;
  password: string;
  stayLoggedIn?: boolean;
}

export interface RegistrationDto {
  email: string;
  password: string;
  matchingPassword: string;
}

/** The identity server's answer to a login. Lifetimes are in seconds. */
export interface TokenDto {
  access_token: string;
  refresh_token: string;
  expires_in: number;
  refresh_expires_in: number;
  token_type?: string;
  id_token?: string;
  'not-before-policy'?: number;
  session_state?: string;
  scope?: string;
}
