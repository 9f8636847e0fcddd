/*
 * Sends the account requests as POSTs that share one set of options. Login and refresh yield a
 * token record, the rest plain text.
 */
import type { RegistrationDto, TokenDto } from '#common/records/account/auth';
import { Lib } from '#desktop/support/lib';
import { ApiService } from '../rest/api.service';
import { send, sendForText, type SendOptions } from './send';

/**
 * With `errorText` a refusal's whole body reaches the caller: a 400 with `{"taken":true}` ends up
 * in the failure message.
 */
const toAuthHost = (body: unknown): SendOptions => ({ body, auth: true, checkToken: false, errorText: true });

export const AuthApi = {
  login: () => send<TokenDto>('post', '/api/auth/login', toAuthHost(Lib.provider.getLoginDto())),
  refreshToken: () =>
    send<TokenDto>('post', '/api/auth/refresh-token', toAuthHost({ refreshToken: ApiService.refreshToken })),
  register: (registration: RegistrationDto) => sendForText('post', '/api/auth/registration', toAuthHost(registration)),
  resetPassword: (username: string) => sendForText('post', '/api/auth/reset-password', toAuthHost({ username })),
  resendActivation: (username: string) =>
    sendForText('post', '/api/auth/resend-activation-link', toAuthHost({ username })),
};
