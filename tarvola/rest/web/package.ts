/*
 * Creates the package object, with the path `/web`, that the web API classes share.
 */
import { apiPackage } from '../frame/api-package';

export const webPackage = apiPackage('/web');
