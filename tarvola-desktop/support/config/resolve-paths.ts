import path from 'node:path';
import type { Config } from './config';

/** The folder of the shell's main script, into which this module is bundled. */
const programFolder = import.meta.dirname;

/** Takes a relative path as relative to the program folder. An empty path counts as absent. */
export function absolutePath(file?: string): string | undefined {
  if (!file) return undefined;
  return path.isAbsolute(file) ? file : path.join(programFolder, file);
}

/** Makes every path key absolute, in place. Empty keys stay empty. */
export function absoluteConfig(config: Config): Config {
  const { db, app, win } = config;
  const resolve = (file: string) => absolutePath(file) ?? '';
  db.sqlitePath = resolve(db.sqlitePath);
  db.motionBinPath = resolve(db.motionBinPath);
  app.markerIcons = resolve(app.markerIcons);
  app.driverPath = resolve(app.driverPath);
  win.preload = resolve(win.preload);
  win.preloadFetch = resolve(win.preloadFetch);
  win.tarvola.path = resolve(win.tarvola.path);
  win.loginForm.path = resolve(win.loginForm.path);
  return config;
}

/** Resolves the path keys in place and gives the missing data paths their defaults in the data folder. */
export function setPathConfig(config: Config, userDataFolder: string, isPackaged: boolean): Config {
  const { db, app, win } = config;
  if (isPackaged) win.tarvola.path = win.tarvola.path.replaceAll('/browser', '');
  // An unpackaged build keeps its data apart from that of an installed application.
  const dataFolder = isPackaged ? userDataFolder : path.join(userDataFolder, `tarvola-desktop-${app.type}`);
  absoluteConfig(config);
  app.markerIcons ||= path.join(dataFolder, 'markerIcons');
  db.sqlitePath ||= path.join(dataFolder, 'database.sql');
  db.motionBinPath ||= path.join(dataFolder, 'motionFiles');
  return config;
}
