import { join } from 'node:path';
import { folders } from '#desktop/platform/app/folders';

/** A run against the stand-ins has a user-data folder of its own, so that nothing of the demo mixes with real data. */
export const demoFolder = () => join(folders().data, 'demo');
