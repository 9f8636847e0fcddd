/*
 * Settings of the web build, which keeps the deployment's server addresses and does not use the
 * fixed user.
 */
import { deploymentSettings } from './deployment-settings';
import type { Environment } from './environment.types';

export const environment: Environment = {
  ...deploymentSettings,
  production: true,
  environment: 'web-production',
  useAuthInterceptor: false,
  title: 'TARVOLA',
  username: '',
  desktop: false,
  mobile: false,
  baseRef: '/',
  gmak: true,
};
