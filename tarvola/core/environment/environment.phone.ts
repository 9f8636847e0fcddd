/*
 * Settings of the phone build, which uses the fixed user but keeps the deployment's server
 * addresses.
 */
import { deploymentSettings } from './deployment-settings';
import type { Environment } from './environment.types';

export const environment: Environment = {
  ...deploymentSettings,
  production: true,
  environment: 'mobile-production',
  useAuthInterceptor: true,
  title: 'TARVOLA',
  username: '',
  desktop: false,
  mobile: true,
  baseRef: './',
  gmak: true,
};
