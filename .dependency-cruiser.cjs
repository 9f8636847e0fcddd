/** Tests and their support code may wire any layers together; the product may not. */
const tests = '\\.test\\.ts$|/testing/';

const forbid = (name, from, to, except) => ({
  name,
  severity: 'error',
  from: { path: from, pathNot: except ? `${tests}|${except}` : tests },
  to: { path: to },
});

/** The order of folders: each imports only from those before it. */
const pages = [
  'shared',
  'core',
  'rest',
  'parameters',
  'mock',
  'tours',
  'table',
  'map',
  'items',
  'map-pages',
  'remote-commands',
  'motion',
  'local',
  'file-import',
  'item-pages',
  'settings',
  'shell',
];
const shell = [
  'platform',
  'support',
  'device-facts',
  'migrations',
  'database',
  'hardwareInterop',
  'motion',
  'sync',
  'hardware',
  'admin',
  'shell',
];
/** Only here may modules import each other in circles. */
const circles =
  '^tarvola-desktop/(database|hardware/(facade|pipes)|motion/library|shell/(app|auth|data)|sync/rest)/|/handle\\.service\\.ts$';
/** Requests know nothing of the queue that sends them. */
const synchronisation = ['rest', 'clients', 'upload', 'catalogue', 'user-data', 'events'];

const inOrder = (half, folders) => [
  ...folders.slice(0, -1).map((folder, index) => {
    const later = `^${half}/(${folders.slice(index + 1).join('|')})/`;
    return forbid(`${half}/${folder}-imports-only-earlier-folders`, `^${half}/${folder}/`, later);
  }),
  // A new folder needs a place in the order. The assets are pages of their own.
  forbid(`${half}-has-no-folder-outside-the-order`, `^${half}/`, `^${half}/(?!(${folders.join('|')}|assets)/).+/`),
];

module.exports = {
  forbidden: [
    ...inOrder('tarvola', pages),
    ...inOrder('tarvola-desktop', shell),
    ...inOrder('tarvola-desktop/sync', synchronisation),
    forbid('common-imports-nothing-of-ours', '^common/', '^(tarvola|tarvola-desktop)/'),
    forbid('pages-do-not-import-the-shell', '^tarvola/', '^tarvola-desktop/'),
    forbid('shell-does-not-import-the-pages', '^tarvola-desktop/', '^tarvola/'),
    forbid('product-imports-no-tooling', '^(common|tarvola|tarvola-desktop)/', '^(stand-ins|e2e|bench|scripts)/'),
    forbid('product-imports-no-test-code', '^(common|tarvola|tarvola-desktop)/', `^(common|tarvola).*(${tests})`),
    forbid(
      'only-the-platform-knows-the-host',
      '^(common|tarvola|tarvola-desktop)/',
      'node_modules/(puppeteer-core|@napi-rs/keyring)/',
      '^tarvola-desktop/platform/',
    ),
    {
      name: 'no-new-circles',
      severity: 'error',
      from: { pathNot: tests },
      // Types are gone when the modules load, and what is imported later finds them loaded.
      to: {
        circular: true,
        via: { pathNot: circles },
        viaOnly: { dependencyTypesNot: ['type-only', 'dynamic-import'] },
      },
    },
    forbid('motion-library-stays-pure', '^tarvola-desktop/motion/library/', '^tarvola-desktop/(database|platform)/'),
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'require', 'node', 'default'] },
  },
};
