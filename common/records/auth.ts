export interface LoginDto {
  username: string;
  password: string;
  stayLoggedIn: boolean;
}

/** The identity server's answer to a login or a refresh. The two lifetimes are seconds. */
export interface TokenDto {
  access_token: string;
  expires_in: number;
  refresh_expires_in: number;
  refresh_token: string;
  token_type: string;
  id_token: string;
  'not-before-policy': number;
  session_state: string;
  scope: string;
}
