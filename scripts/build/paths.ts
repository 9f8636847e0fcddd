/*
 * Derives the build locations from this module's own folder, so they hold whatever directory a
 * command is started in.
 */
import { join } from 'node:path';

export const root = join(import.meta.dirname, '..', '..');
/** The shell's program folder. */
export const shellFolder = join(root, 'dist', 'shell');

export type WebConfiguration = 'desktop' | 'browser' | 'phone';

export const webFolder = (configuration: WebConfiguration) => join(root, 'dist', 'web', configuration);
export const angularCommand = join(root, 'node_modules', '@angular', 'cli', 'bin', 'ng.js');
