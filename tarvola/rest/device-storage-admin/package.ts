import { apiPackage } from '../frame/api-package';

export const dsAdminPackage = apiPackage('/device-storage');
