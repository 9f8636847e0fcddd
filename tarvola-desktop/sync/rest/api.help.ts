import { toMethod } from '#desktop/support/enums/method.enum';
import type { ApiFile, ApiRequest, CompleteApiRequest } from './api-request';

export interface Caller {
  authPath: string;
  homePath: string;
  userAgent: string;
  accessToken?: string;
}

/** One HTTP call, ready for either road. With files, the road builds the form and names its content type. */
export interface Transfer {
  url: string;
  method: string;
  headers: Record<string, string>;
  body?: string;
  files?: ApiFile[];
}

const formFiles = ({ body, files }: ApiRequest) => (body == null && files?.length ? files : undefined);

/** The fixed rules that turn a request into an HTTP call. */
export class ApiHelp {
  static setRequestDefaults(request: ApiRequest): CompleteApiRequest {
    return {
      ...request,
      responseType: request.responseType ?? 'json',
      checkToken: request.checkToken ?? true,
      abort: request.abort ?? true,
      retry: request.retry ?? true,
      cancel: request.cancel ?? true,
      errorText: request.errorText ?? false,
      hideError: request.hideError ?? false,
      auth: request.auth ?? false,
      isRead: request.isRead ?? false,
    };
  }

  /** Whether the cloud would have something twice, or refuse what it has done, if the request arrived twice. */
  static mustArriveOnce({ method, isRead, findMade }: CompleteApiRequest): boolean {
    return findMade !== undefined || (toMethod(method) === 'post' && !isRead);
  }

  static fetchParameter(request: ApiRequest, caller: Caller): Transfer {
    return {
      url: (request.auth ? caller.authPath : caller.homePath) + request.path,
      method: toMethod(request.method).toUpperCase(),
      headers: ApiHelp.headers(request, caller),
      body: ApiHelp.body(request),
      files: formFiles(request),
    };
  }

  static body({ body }: ApiRequest): string | undefined {
    if (body == null) return undefined;
    return typeof body === 'string' ? body : JSON.stringify(body);
  }

  static headers(request: ApiRequest, { userAgent, accessToken }: Caller): Record<string, string> {
    const contentType = request.responseType === 'stream' ? 'application/octet-stream' : 'application/json';
    return {
      'User-Agent': userAgent,
      'use-new-user-role-strings': 'true',
      ...(accessToken && { Authorization: `Bearer ${accessToken}` }),
      ...(!formFiles(request) && { 'Content-Type': contentType }),
    };
  }

  /** "?a=1&a=2&b=x%20y": a list repeats its key, absent values are left out, and no pairs give "". */
  static objectToQueryPath(fields: object): string {
    const pairs = Object.entries(fields).flatMap(([key, value]) =>
      [value]
        .flat()
        .filter((element) => element != null)
        .map((element) => `${encodeURIComponent(key)}=${encodeURIComponent(String(element).toWellFormed())}`),
    );
    return pairs.length > 0 ? `?${pairs.join('&')}` : '';
  }
}
