import type { Page } from '@playwright/test';
import type { DesktopBridge } from '#common/channel/api';
import { DEMO_EMAIL, DEMO_PASSWORD } from '#stand-ins/demo/accounts';
import type { ProjectName } from '#stand-ins/demo/project/project-sizes';
import { shellEnvironment } from '#stand-ins/settings';
import { StandInProcess } from '#stand-ins/stand-in-process';
import { Session } from './session';
import { Shell } from './shell';

declare global {
  /** The page's bridge, for functions that are evaluated in a window. */
  const _desktop: DesktopBridge;
}

/** The tours that start by themselves would cover the main window, whose local storage the login page shares. */
function declineTours(page: Page): Promise<void> {
  // The desktop's pages know no user name to put in front of their keys.
  const marks = ['desktop', 'gps-schedule'].map((id) => [`_tour-guide-${id}`, 'true']);
  const entries = { localStorageVersion: '1.1', ...Object.fromEntries(marks) };
  return page.evaluate((values) => void Object.assign(localStorage, values), entries);
}

/** Fills in and sends the sign-in form, and answers its page. */
export async function submitSignIn(shell: Shell, email = DEMO_EMAIL, password = DEMO_PASSWORD): Promise<Page> {
  const page = await shell.window('signIn');
  await declineTours(page);
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password').fill(password);
  await page.getByRole('button', { name: 'Sign In' }).click();
  return page;
}

/** Signs in and answers the main window, once it has taken the login window's place after the synchronisation. */
export async function signIn(shell: Shell, email?: string, password?: string): Promise<Page> {
  const loginPage = await submitSignIn(shell, email, password);
  const page = await shell.mainWindow();
  if (!loginPage.isClosed()) await loginPage.waitForEvent('close');
  return page;
}

export interface SignedIn {
  page: Page;
  shell: Shell;
  cloud: StandInProcess;
  session: Session;
}

/** For scripts: starts everything, signs in, lends `work` the main window, and ends everything again. */
export async function withMainWindow<Result>(
  project: ProjectName,
  work: (signedIn: SignedIn) => Promise<Result>,
): Promise<Result> {
  const [cloud, session] = await Promise.all([StandInProcess.start({ project }), Session.start()]);
  let shell: Shell | undefined;
  try {
    shell = await Shell.start(session, { environment: shellEnvironment(cloud.url) });
    return await work({ page: await signIn(shell), shell, cloud, session });
  } finally {
    await shell?.stop();
    await Promise.all([cloud.stop(), session.stop()]);
  }
}
