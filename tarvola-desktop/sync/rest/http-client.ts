import { createRequire } from 'node:module';

/** It takes long to load, and most runs send every request through the browser. So the first use loads it. */
export const httpClient = (): typeof import('undici') => createRequire(import.meta.url)('undici');
