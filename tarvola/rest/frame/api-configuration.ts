/*
 * Holds the base path, credentials flag and encoders of a client package, and chooses media types
 * for its request headers. Both header choices run through the same rule: the first JSON type
 * wins, otherwise the first entry of the list. Path values go through `encodeParam`, which falls
 * back to the default encoding if the settings bring none.
 */
import type { HttpParameterCodec } from '@angular/common/http';

export interface PathParameter {
  name: string;
  value: unknown;
  in: 'path';
  style: 'simple';
  explode: false;
  dataType: 'string' | 'number';
  dataFormat?: 'int32' | 'int64' | 'date-time';
}

export interface ApiSettings {
  basePath?: string;
  withCredentials?: boolean;
  encoder?: HttpParameterCodec;
  encodeParam?: (parameter: PathParameter) => string;
}

/**
 * Matches `application/json` or a `+json` suffix, with parameters allowed only after a semicolon.
 * So `application/json-patch+json` passes by its suffix, while `application/jsonp` fails.
 */
const jsonMediaType = /^(application\/json|[^;/ \t]+\/[^;/ \t]+\+json)[ \t]*(;.*)?$/i;

/** The settings of one client package. It holds no credentials: the interceptors authenticate every request. */
export class ApiConfiguration {
  basePath?: string;
  readonly withCredentials?: boolean;
  readonly encoder?: HttpParameterCodec;
  readonly encodeParam: (parameter: PathParameter) => string;

  constructor(settings: ApiSettings = {}) {
    this.basePath = settings.basePath;
    this.withCredentials = settings.withCredentials;
    this.encoder = settings.encoder;
    // The arrow function looks the method up at call time and keeps `this`, so `encodeParam` can
    // be passed around on its own.
    this.encodeParam = settings.encodeParam ?? ((parameter) => this.defaultEncodeParam(parameter));
  }

  /**
   * An empty list gives `undefined`.
   */
  selectHeaderAccept(mediaTypes: readonly string[]): string | undefined {
    return mediaTypes.find((mediaType) => this.isJsonMime(mediaType)) ?? mediaTypes[0];
  }

  selectHeaderContentType(mediaTypes: readonly string[]): string | undefined {
    return this.selectHeaderAccept(mediaTypes);
  }

  isJsonMime(mediaType: string | null): boolean {
    return mediaType !== null && jsonMediaType.test(mediaType);
  }

  /**
   * The result is one path segment: `a/b` becomes `a%2Fb`. A `Date` is written in ISO form only if
   * the format says `date-time`; otherwise `String` decides its text.
   */
  defaultEncodeParam({ value, dataFormat }: PathParameter): string {
    return encodeURIComponent(
      dataFormat === 'date-time' && value instanceof Date ? value.toISOString() : String(value),
    );
  }
}
