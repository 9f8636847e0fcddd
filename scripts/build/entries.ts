// What the shell's build makes. Keys are places in the program folder, values are sources in `tarvola-desktop/`.

/** Scripts for Node.js: the main scripts and the worker scripts. Each becomes `<key>.js`. */
export const nodeScripts = {
  main: 'main.ts',
  'main.development': 'main.development.ts',
  thread: 'motion/library/thread/thread.ts',
  'reader-thread': 'database/source/reader-thread.ts',
};

/** Scripts that are injected into windows. Each becomes `<key>.js`. */
export const bridgeScripts = {
  'host-bridge': 'platform/page/host.bridge.ts',
  'messages-bridge': 'platform/page/messages.bridge.ts',
  'page-bridge': 'shell/bridges/page.bridge.ts',
  'fetch-bridge': 'shell/bridges/fetch.bridge.ts',
};

/** Folders of pages. Each `<name>.page.ts` becomes the module `<name>.js`; all but TypeScript files are copied. */
export const pageFolders = {
  'assets/fileDialog': 'platform/dialogs/page',
  'assets/progress': 'support/progress/page',
  'assets/loginForm': 'assets/loginForm',
  'assets/fetch': 'shell/windows/fetch-page',
  'assets/bleBridge': 'hardwareInterop/transports/bluetooth/page',
};

const roboto = '../node_modules/@fontsource/roboto/files/roboto-latin';

/** Single files that the shell's pages borrow from elsewhere. */
export const copiedFiles = {
  'assets/icon.svg': '../tarvola/assets/img/app-icon.svg',
  'assets/loginForm/logo.svg': '../tarvola/assets/img/app-icon.svg',
  'assets/loginForm/roboto-400.woff2': `${roboto}-400-normal.woff2`,
  'assets/loginForm/roboto-500.woff2': `${roboto}-500-normal.woff2`,
};
