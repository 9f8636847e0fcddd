// Installs whatever is missing before a command runs. It may run on an old Node.js and before any package is there, so
// it uses nothing but the standard library.
//
//   node scripts/setup.mjs [--browser] [--tests]
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  cpSync,
  existsSync,
  lstatSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { basename, delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const modules = join(root, 'node_modules');
const stamp = join(modules, '.installed-lock');
const cache = join(root, '.cache');
const nodeProgram = process.platform === 'win32' ? 'node.exe' : 'node';

function stop(message) {
  console.error(message);
  process.exit(1);
}

function run(command, commandArguments, options = {}) {
  if (spawnSync(command, commandArguments, { cwd: root, stdio: 'inherit', ...options }).status !== 0) {
    stop(`"${[command, ...commandArguments].join(' ')}" failed.`);
  }
}

/** Starts the npm that runs this command on the given Node.js; left to itself, npm would choose its own. */
function runNpm(node, commandArguments, folder = root) {
  const npm = process.env.npm_execpath ?? '';
  if (!npm.endsWith('npm-cli.js')) {
    stop('Packages are missing. Start this through npm, which then installs them: npm start');
  }
  // Some distributions keep npm's own packages beside npm, where only their Node.js would look for them.
  const env = { ...process.env, NODE_PATH: join(npm, '..', '..', '..') };
  run(node, [npm, ...commandArguments, '--no-audit', '--no-fund'], { cwd: folder, env });
}

/** Fetches the package of a Node.js into another folder than `node_modules`, because it runs while they are replaced. */
function fetchNode(version, folder) {
  mkdirSync(folder, { recursive: true });
  const manifest = { dependencies: { node: version }, allowScripts: { node: true } };
  writeFileSync(join(folder, 'package.json'), JSON.stringify(manifest));
  runNpm(process.execPath, ['install', '--prefix', '.'], folder);
  return join(folder, 'node_modules', 'node');
}

/** Windows deletes no running program, and the packages' own Node.js may run this script; but it lets one be moved. */
function moveNodeAway(folder) {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  const source = join(modules, 'node');
  const entries = existsSync(source) ? readdirSync(source, { recursive: true }) : [];
  const programs = entries.filter((entry) => basename(entry) === nodeProgram);
  programs.forEach((program, index) => renameSync(join(source, program), join(folder, `${index}.exe`)));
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
  const runtime = join(cache, 'runtime');
  const nodePackage = fetchNode(JSON.parse(lock).packages['node_modules/node'].version, runtime);
  if (process.platform === 'win32') {
    moveNodeAway(join(cache, 'replaced'));
  }
  // npm leaves out native packages that do not fit the Node.js it runs on, so it has to run on the pinned one.
  const node = join(nodePackage, 'bin', nodeProgram);
  // Native packages come ready-built, but their install scripts would still want Python and a compiler. Only that of
  // Node.js is needed, and it has already run.
  runNpm(node, ['ci', '--include=dev', '--ignore-scripts']);
  cpSync(nodePackage, join(modules, 'node'), { recursive: true, verbatimSymlinks: true });
  runNpm(node, ['rebuild', 'node', '--ignore-scripts']);
  rmSync(runtime, { recursive: true, force: true });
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
