// What the bridge and its page say to each other. `hex` is a device's address.

export interface PageResult {
  hex: string;
  success: boolean;
  error?: string;
  /** Of a read. */
  data?: number[];
}

export interface PageRequests {
  'set-scan-id': [scanId: number];
  /** Names the device that the next pick from the chooser is. */
  connect: [hex: string];
  write: [request: { hex: string; data?: number[] }];
  /** Without an amount: whatever has been received. */
  read: [request: { hex: string; amount?: number }];
  disconnect: [hex: string];
  'get-availability': [];
}

export interface PageNotices {
  'on-connect': [PageResult];
  'on-read': [PageResult];
  'on-write': [PageResult];
  'on-disconnect': [hex: string];
  'on-scan-failure': [error: string, scanId: number];
  'on-availability': [isAvailable: boolean];
  'on-availability-changed': [isAvailable: boolean];
  'ready-for-next-scan': [scanId: number];
}

export type Listeners<Table extends Record<keyof Table, unknown[]>> = {
  [Name in keyof Table]: (...args: Table[Name]) => unknown;
};

export type Notify = <Name extends keyof PageNotices>(name: Name, ...args: PageNotices[Name]) => void;
