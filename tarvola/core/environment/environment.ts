import { desktopEnvironment } from './desktop-environment';
import type { Environment } from './environment.types';

/** The other builds replace this file by one of its siblings (see `angular.json`). */
export const environment: Environment = desktopEnvironment;
