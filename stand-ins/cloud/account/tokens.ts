/*
 * Issues and checks signed tokens in the form header.payload.signature. No token is stored: a
 * check recomputes the signature with the secret in the state and then compares use, expiry and
 * generation. Changing a generation in the state therefore ends every token of that use issued
 * under the old one.
 */
import { createHmac, randomUUID } from 'node:crypto';
import type { HonoRequest } from 'hono';
import type { TokenDto } from '#common/records/account/auth';
import { refuse } from '../refusal';
import type { Account, CloudState, TokenSettings } from '../store/state';
import { findAccount } from './accounts';

type TokenUse = 'access' | 'refresh';

interface Claims {
  sub: string;
  exp: number;
  use: TokenUse;
  generation: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

export function signature({ secret }: TokenSettings, text: string): string {
  return createHmac('sha256', secret).update(text).digest('base64url');
}

function issue(settings: TokenSettings, { id, email }: Account['user'], use: TokenUse): string {
  // Rounding up gives a token at least its full lifetime: issued at 100.2 s for 60 s, it ends at
  // 161.
  const iat = Math.ceil(Date.now() / 1000);
  const exp = iat + settings.lifetimeSeconds[use];
  const claims = {
    sub: email,
    iat,
    exp,
    sid: String(id),
    jti: randomUUID(),
    use,
    generation: settings.generation[use],
  };
  const signed = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`;
  return `${signed}.${signature(settings, signed)}`;
}

export function issueTokens({ tokens }: CloudState, { user }: Account): TokenDto {
  return {
    access_token: issue(tokens, user, 'access'),
    refresh_token: issue(tokens, user, 'refresh'),
    expires_in: tokens.lifetimeSeconds.access,
    refresh_expires_in: tokens.lifetimeSeconds.refresh,
  };
}

export function accountOfToken(state: CloudState, token = '', use: TokenUse = 'access'): Account {
  const [header, payload, given] = token.split('.');
  // This has to come before the payload is parsed. A token without dots leaves payload and given
  // undefined, and is refused here instead of failing in Buffer.from.
  if (given !== signature(state.tokens, `${header}.${payload}`)) refuse(401, 'A valid token is required.');
  const claims: Claims = JSON.parse(Buffer.from(payload, 'base64url').toString());
  if (claims.use !== use) refuse(401, 'A valid token is required.');
  // exp is in seconds and the clock in milliseconds. A token is already expired at the very moment
  // of exp.
  if (claims.exp * 1000 <= Date.now() || claims.generation !== state.tokens.generation[use]) {
    refuse(401, 'The token has expired.');
  }
  return findAccount(state, claims.sub) ?? refuse(401, 'The account does not exist.');
}

/**
 * Without the header this is undefined, which accountOfToken refuses with 401.
 */
export const bearerToken = (request: HonoRequest) => request.header('Authorization')?.replace(/^Bearer /i, '');
