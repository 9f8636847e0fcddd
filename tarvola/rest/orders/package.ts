/*
 * Defines the package, based at /pyx-api, that the order classes share.
 */
import { apiPackage } from '../frame/api-package';

export const pyxPackage = apiPackage('/pyx-api');
