/*
 * Desktop settings with production off and a name containing "dev".
 */
import { desktopEnvironment } from './desktop-environment';
import type { Environment } from './environment.types';

export const environment: Environment = { ...desktopEnvironment, production: false, environment: 'desktop-dev' };
