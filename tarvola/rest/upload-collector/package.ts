/*
 * Creates the package object for /uploadCollector, which the API class and the module share.
 */
import { apiPackage } from '../frame/api-package';

export const uploadCollectorPackage = apiPackage('/uploadCollector');
