import { apiPackage } from '../frame/api-package';

export const dsPackage = apiPackage('/device-storage');
