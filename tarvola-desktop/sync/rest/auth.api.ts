/*
 * Signs users in, renews their tokens and handles registration, password resets and activation
 * mails. The calls share one set of options. Login and renewal must yield a token, while the
 * others return the text of the answer.
 */
import { ErrorEnum } from '#common/error.enum';
import type { RegistrationDto, TokenDto } from '#common/records/account/auth';
import { writeRequestFailure } from '#common/request-failure';
import { Lib } from '#desktop/support/lib';
import { ApiService } from './api.service';
import { send, sendForText, type SendOptions } from './send';

/**
 * Renewal runs through here, so checking the token first would make it wait for itself. `auth`
 * also lets it pass the transfer queue, where requests may be waiting for that very token.
 */
const toAuthHost = (body: unknown): SendOptions => ({ body, auth: true, checkToken: false, errorText: true });

/** Whoever answers without a token is not the cloud, which then counts as out of reach. */
async function sendForToken(path: string, body: unknown): Promise<TokenDto> {
  const token = await send<TokenDto | null>('post', path, toAuthHost(body));
  // Catches a valid answer of `null` or without the field, which `send` lets through.
  if (!token?.access_token) throw writeRequestFailure({ method: 'post', path, kind: ErrorEnum.INVALID_JSON });
  return token;
}

export const AuthApi = {
  login: () => sendForToken('/api/auth/login', Lib.provider.getLoginDto()),
  refreshToken: () => sendForToken('/api/auth/refresh-token', { refreshToken: ApiService.refreshToken }),
  register: (registration: RegistrationDto) => sendForText('post', '/api/auth/registration', toAuthHost(registration)),
  resetPassword: (username: string) => sendForText('post', '/api/auth/reset-password', toAuthHost({ username })),
  resendActivation: (username: string) =>
    sendForText('post', '/api/auth/resend-activation-link', toAuthHost({ username })),
};
