import { readFile } from 'node:fs/promises';
import type { CDPSession } from 'puppeteer-core';
import { applicationOrigin } from '../origin';

/** Runs a built script before every top-level page of our own origin. The secret stays in the script's closure. */
export async function injectScript(session: CDPSession, file: string, secret: string): Promise<void> {
  const source = `if (location.origin === ${JSON.stringify(applicationOrigin)} && window === top) {
  ((connectionSecret) => {
${await readFile(file, 'utf8')}
  })(${JSON.stringify(secret)});
}`;
  await session.send('Page.addScriptToEvaluateOnNewDocument', { source });
}
