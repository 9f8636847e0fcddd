import { InjectionToken } from '@angular/core';
import { ApiConfiguration } from './api-configuration';

export type BasePathSetting = string | readonly (string | null | undefined)[];

/** What sets one client package apart from the others. */
export interface ApiPackage {
  readonly defaultBasePath: string;
  readonly BASE_PATH: InjectionToken<BasePathSetting>;
  readonly ApiConfiguration: typeof ApiConfiguration;
}

export function apiPackage(defaultBasePath: string): ApiPackage {
  return {
    defaultBasePath,
    BASE_PATH: new InjectionToken('basePath'),
    // A class of its own is a token of its own, so one package's configuration never reaches another.
    ApiConfiguration: class extends ApiConfiguration {},
  };
}

/** The base path that a `BASE_PATH` value names, if it names one. */
export function basePathOf(setting: BasePathSetting | null): string | undefined {
  return typeof setting === 'string' ? setting : (setting?.[0] ?? undefined);
}
