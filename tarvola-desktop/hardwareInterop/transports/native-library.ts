import { createRequire } from 'node:module';
import { errorMessage } from '#desktop/support/failures/failure-text';

/** A native package that does not load costs its devices, not the application. */
export function loadNativeLibrary<Library>(name: string, warning: string): Library | undefined {
  try {
    return createRequire(import.meta.url)(name);
  } catch (error) {
    console.warn(warning, errorMessage(error));
    return undefined;
  }
}
