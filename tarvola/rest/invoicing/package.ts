import { apiPackage } from '../frame/api-package';

/** An internal service outside the backend host; whoever calls it provides its real address as `BASE_PATH`. */
export const invoicingPackage = apiPackage('https://invoicing.quillmark.internal');
