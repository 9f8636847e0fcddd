import type { TokenDto } from '#common/records/account/auth';
import { DEMO_EMAIL, DEMO_PASSWORD } from '../demo/accounts';

/** A second party at the cloud, for arranging and checking what a test is about. */
export class CloudClient {
  private constructor(
    private readonly url: string,
    private readonly token = '',
  ) {}

  static async signIn(url: string, username = DEMO_EMAIL, password = DEMO_PASSWORD): Promise<CloudClient> {
    const tokens = await new CloudClient(url).call<TokenDto>('POST /api/auth/login', { username, password });
    return new CloudClient(url, tokens.access_token);
  }

  /** Sends a request such as "GET /user/account"; a text or a form goes as it is. A refusal throws "<status> <body>". */
  async call<Answer = unknown>(request: string, body?: unknown): Promise<Answer> {
    const [method, path] = request.split(' ');
    const isForm = body instanceof FormData;
    const response = await fetch(this.url + path, {
      method,
      headers: { Authorization: `Bearer ${this.token}`, ...(!isForm && { 'Content-Type': 'application/json' }) },
      body: isForm || typeof body === 'string' ? body : JSON.stringify(body),
    });
    const text = await response.text();
    if (!response.ok) throw new Error(`${response.status} ${text}`);
    return JSON.parse(text || 'null');
  }
}
