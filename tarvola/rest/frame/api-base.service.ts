import {
  HttpClient,
  HttpContext,
  HttpHeaders,
  type HttpParameterCodec,
  HttpParams,
  HttpResponse,
} from '@angular/common/http';
import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { Answer } from './answers';
import type { ApiConfiguration } from './api-configuration';
import { type ApiPackage, basePathOf } from './api-package';
import { ApiParameterCodec } from './api-parameter-codec';
import type { Operation } from './operation';
import type { Parameter, ParameterLocation } from './parameters';
import { addToHttpParams } from './query-values';

export type Observe = 'body' | 'response' | 'events';

export interface RequestOptions {
  /** Replaces the operation's own Accept value, and with it the way the answer is read. */
  httpHeaderAccept?: string;
  context?: HttpContext;
  transferCache?: boolean;
}

/** The arguments that every operation takes behind its own. */
export type TrailingArguments<Mode extends Observe = Observe> = [
  observe?: Mode,
  reportProgress?: boolean,
  options?: RequestOptions,
];

type Argument = Parameter;

function elementsOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [value];
}

/** Turns a row of an operation table and the caller's arguments into one HTTP request. */
export abstract class ApiBaseService {
  readonly defaultHeaders = new HttpHeaders();
  readonly configuration: ApiConfiguration;
  readonly encoder: HttpParameterCodec;
  readonly basePath: string;
  protected readonly httpClient = inject(HttpClient);

  protected constructor(owner: ApiPackage) {
    this.basePath = owner.defaultBasePath;
    this.configuration = inject(owner.ApiConfiguration, { optional: true }) ?? new owner.ApiConfiguration();
    this.configuration.basePath ??= basePathOf(inject(owner.BASE_PATH, { optional: true })) ?? this.basePath;
    this.encoder = this.configuration.encoder ?? new ApiParameterCodec();
  }

  /** Throws at once for a missing argument; the request itself leaves on each subscription. */
  protected send(
    name: string,
    operation: Operation,
    values: readonly unknown[],
    ...[observe = 'body', reportProgress = false, options = {}]: TrailingArguments
  ): Observable<unknown> {
    const all = operation.parameters.map((parameter, index): Argument => ({ ...parameter, value: values[index] }));
    const missing = all.find(({ required, value }) => required && value == null);
    if (missing) {
      throw new Error(`Required parameter ${missing.name} was null or undefined when calling ${name}.`);
    }
    const at = (location: ParameterLocation) => all.filter((argument) => argument.location === location);
    const [jsonBody] = at('body');
    const formFields = at('form');
    const accept = options.httpHeaderAccept ?? this.configuration.selectHeaderAccept(operation.answer.accept);

    const answers = this.httpClient.request(operation.method, this.url(operation.path, at('path')), {
      body: formFields.length > 0 ? this.form(formFields) : jsonBody?.value,
      params: this.query(at('query'), operation.queryOrder),
      headers: this.headers(at('header'), accept, jsonBody !== undefined),
      responseType: this.responseType(operation.answer, accept),
      context: options.context ?? new HttpContext(),
      transferCache: options.transferCache ?? true,
      ...(this.configuration.withCredentials ? { withCredentials: true } : {}),
      observe,
      reportProgress,
    });
    return answers.pipe(map((answer) => this.whole(operation.answer, answer, jsonBody?.value, observe)));
  }

  /** What the caller observes, with a body that lacks nothing. */
  private whole(answer: Answer, observed: unknown, sent: unknown, observe: Observe): unknown {
    const read = (body: unknown) => (answer.read ? answer.read(body, sent) : body);
    if (observed instanceof HttpResponse) return observed.clone({ body: read(observed.body) });
    return observe === 'body' ? read(observed) : observed;
  }

  private url(template: string, parameters: Argument[]): string {
    const path = parameters.reduce(
      (filled, { name, value, format }) =>
        filled.replace(`{${name}}`, () =>
          this.configuration.encodeParam({
            name,
            value,
            in: 'path',
            style: 'simple',
            explode: false,
            dataType: format ? 'number' : 'string',
            dataFormat: format,
          }),
        ),
      template,
    );
    return `${this.configuration.basePath}${path}`;
  }

  private query(parameters: Argument[], order: readonly string[] = []): HttpParams {
    let params = new HttpParams({ encoder: this.encoder });
    for (const { name, value } of parameters.toSorted((a, b) => order.indexOf(a.name) - order.indexOf(b.name))) {
      for (const element of elementsOf(value)) {
        params = addToHttpParams(params, element, name);
      }
    }
    return params;
  }

  private headers(parameters: Argument[], accept: string | undefined, hasJsonBody: boolean): HttpHeaders {
    let headers = this.defaultHeaders;
    for (const { name, headerName = name, value } of parameters) {
      headers = headers.set(headerName, String(value));
    }
    if (accept) {
      headers = headers.set('Accept', accept);
    }
    // A form gets no Content-Type here: the browser writes it together with the boundary.
    const contentType = this.configuration.selectHeaderContentType(hasJsonBody ? ['application/json'] : []);
    return contentType ? headers.set('Content-Type', contentType) : headers;
  }

  private form(fields: Argument[]): FormData {
    const form = new FormData();
    for (const { name, value } of fields) {
      for (const part of elementsOf(value).filter((element) => element != null)) {
        form.append(name, part instanceof Blob ? part : String(part));
      }
    }
    return form;
  }

  private responseType(answer: Answer, accept: string | undefined): 'json' | 'text' | 'blob' {
    if (answer.isFile) {
      return 'blob';
    }
    if (accept?.startsWith('text')) {
      return 'text';
    }
    return !accept || this.configuration.isJsonMime(accept) ? 'json' : 'blob';
  }
}
