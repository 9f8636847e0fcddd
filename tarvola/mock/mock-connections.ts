import { adminConnection, customerConnection } from './alder-connections';
import { heardBirchConnection, loadedBirchConnection } from './birch-connections';

// Devices for working on the local pages without hardware. Import this module only on demand: no production page needs it.

export const mockAdminConnection36976 = adminConnection(36976);
export const mockAdminConnection36978 = adminConnection(36978);
export const mockAdminConnection39923 = adminConnection(39923);

export const mockNativeBleConnection39743NotLoaded = heardBirchConnection(39743);
export const mockNativeBleConnection39743 = loadedBirchConnection(39743);
export const mockNativeBleConnection39744NotLoaded = heardBirchConnection(39744);
export const mockNativeBleConnection39744 = loadedBirchConnection(39744);

export const mockConnection36976 = customerConnection(36976);
export const mockConnection36978 = customerConnection(36978);
export const mockConnection39923 = customerConnection(39923);
