// Installs whatever is missing before a command runs. This is the one script that may run on an old Node.js and
// before any package is there, so it uses nothing but the standard library.
//
//   node scripts/setup.mjs [--browser] [--tests]
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, lstatSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const modules = join(root, 'node_modules');
const stamp = join(modules, '.installed-lock');

function stop(message) {
  console.error(message);
  process.exit(1);
}

function run(command, commandArguments, options = {}) {
  if (spawnSync(command, commandArguments, { cwd: root, stdio: 'inherit', ...options }).status !== 0) {
    stop(`"${[command, ...commandArguments].join(' ')}" failed.`);
  }
}

function runNpm(commandArguments, options) {
  run('npm', [...commandArguments, '--no-audit', '--no-fund'], { shell: process.platform === 'win32', ...options });
}

/** npm skips optional native packages that do not fit the Node.js it runs on, so the pinned one has to come first. */
function withPinnedNode(version, work) {
  if (process.versions.node.split('.')[0] === version.split('.')[0]) {
    work(process.env);
    return;
  }
  const folder = join(root, '.cache', 'runtime');
  mkdirSync(folder, { recursive: true });
  const manifest = { dependencies: { node: version }, allowScripts: { node: true } };
  writeFileSync(join(folder, 'package.json'), JSON.stringify(manifest));
  runNpm(['install', '--prefix', '.'], { cwd: folder });
  work({ ...process.env, PATH: join(folder, 'node_modules', 'node', 'bin') + delimiter + process.env.PATH });
  rmSync(folder, { recursive: true, force: true });
}

function installPackages() {
  // A linked folder belongs to another checkout, which keeps it up to date.
  if (existsSync(modules) && lstatSync(modules).isSymbolicLink()) {
    return;
  }
  const lock = readFileSync(join(root, 'package-lock.json'), 'utf8');
  const digest = createHash('sha256').update(lock).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === digest) {
    return;
  }
  console.log('Installing packages…');
  rmSync(modules, { recursive: true, force: true });
  withPinnedNode(JSON.parse(lock).packages['node_modules/node'].version, (env) => {
    // The native packages come ready-built, but their install scripts would still want Python and a compiler.
    runNpm(['ci', '--include=dev', '--ignore-scripts'], { env });
    runNpm(['rebuild', 'node'], { env });
  });
  writeFileSync(stamp, digest);
}

const isOnPath = (program) => process.env.PATH.split(delimiter).some((folder) => existsSync(join(folder, program)));

const browsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];
const hasBrowser = () => Boolean(process.env.TARVOLA_BROWSER) || browsers.some(isOnPath);

const postgresFolder = '/usr/lib/postgresql';
const hasPostgres = () =>
  isOnPath('initdb') ||
  (existsSync(postgresFolder) &&
    readdirSync(postgresFolder).some((version) => existsSync(join(postgresFolder, version, 'bin', 'initdb'))));

/** Debian packages, each with the test that tells whether it is there. */
const browserPackages = { chromium: hasBrowser };
const testPackages = {
  ...browserPackages,
  xvfb: () => isOnPath('Xvfb'),
  openbox: () => isOnPath('openbox'),
  xdotool: () => isOnPath('xdotool'),
  dbus: () => isOnPath('dbus-run-session'),
  'gnome-keyring': () => isOnPath('gnome-keyring-daemon'),
  postgresql: hasPostgres,
};

function installSystemPackages(packages) {
  const missing = Object.keys(packages).filter((name) => !packages[name]());
  if (missing.length === 0) {
    return;
  }
  if (!isOnPath('apt-get')) {
    stop(`Install these with your package manager first: ${missing.join(', ')}.`);
  }
  if (process.getuid() !== 0) {
    stop(`Run this first: sudo apt-get install ${missing.join(' ')}`);
  }
  console.log(`Installing ${missing.join(', ')}…`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  run('apt-get', ['update', '-qq'], { env });
  run('apt-get', ['install', '-qq', '-y', '--no-install-recommends', ...missing], { env });
}

installPackages();
if (process.platform === 'linux') {
  if (process.argv.includes('--tests')) {
    installSystemPackages(testPackages);
  } else if (process.argv.includes('--browser')) {
    installSystemPackages(browserPackages);
  }
}
