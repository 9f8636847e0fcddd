/** Tests and their support code may wire any layers together; the product may not. */
const tests = '\\.test\\.ts$|/testing/';

const forbid = (name, from, to, except) => ({
  name,
  severity: 'error',
  from: { path: from, pathNot: except ? `${tests}|${except}` : tests },
  to: { path: to },
});

module.exports = {
  forbidden: [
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
    forbid(
      'libraries-reach-the-shell-through-the-provider',
      '^tarvola-desktop/(support|database|migrations|hardware|hardwareInterop|motion|sync)/',
      '^tarvola-desktop/shell/',
    ),
    forbid('motion-library-stays-pure', '^tarvola-desktop/motion/library/', '^tarvola-desktop/(database|platform)/'),
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'require', 'node', 'default'] },
  },
};
