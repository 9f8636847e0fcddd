import { apiPackage } from '../frame/api-package';

export const userPackage = apiPackage('/user');

/** The separators of the service's list formats. Our own requests repeat the key instead. */
export const listSeparators = { csv: ',', tsv: '   ', ssv: ' ', pipes: '|' } as const;
