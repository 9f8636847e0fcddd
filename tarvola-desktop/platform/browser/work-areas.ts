import type { CDPSession } from 'puppeteer-core';
import type { Rectangle } from '../interfaces/windows';
import type { Browser } from './browser';

async function allScreens(session: CDPSession): Promise<Rectangle[]> {
  const { screenInfos } = await session.send('Emulation.getScreenInfos');
  return screenInfos
    .toSorted((first, second) => Number(second.isPrimary) - Number(first.isPrimary))
    .map((screen) => ({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight }));
}

async function ownScreen(session: CDPSession): Promise<Rectangle> {
  const { result } = await session.send('Runtime.evaluate', {
    expression: '({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
    returnByValue: true,
  });
  return result.value;
}

export async function readWorkAreas(browser: Browser): Promise<[Rectangle, ...Rectangle[]]> {
  const { session, targetId } = await browser.openHidden();
  try {
    // Older browsers cannot list the displays; there only the primary one is known.
    const [primary, ...others] = await allScreens(session).catch(() => []);
    return [primary ?? (await ownScreen(session)), ...others];
  } finally {
    await browser.closeTab(targetId);
  }
}
