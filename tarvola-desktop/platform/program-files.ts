import { join } from 'node:path';

// Once bundled, this module is part of the main script, so its folder is the program folder.
const programFolder = import.meta.dirname;

export const assetsFolder = join(programFolder, 'assets');
export const hostScript = join(programFolder, 'host-bridge.js');
export const messagesScript = join(programFolder, 'messages-bridge.js');
export const driverModuleFolder = join(programFolder, 'hardwareInterop');
export const driverSetupFolder = join(programFolder, 'drivers');
/** Marks a packaged build. Its one line is the address of the update feed. */
export const packageMarker = join(programFolder, 'update-feed.txt');
