/*
 * Reads the usable areas of the displays through the anchor's session, the primary display first.
 * If the browser cannot list them, the `screen` object of the anchor's own page supplies a single
 * area, so callers get at least one.
 */
import type { CDPSession } from 'puppeteer-core';
import type { Rectangle } from '../interfaces/windows';
import type { Browser } from './browser';

async function allScreens(session: CDPSession): Promise<Rectangle[]> {
  const { screenInfos } = await session.send('Emulation.getScreenInfos');
  // The sort is stable: the primary display moves to the front and the others keep their order.
  return screenInfos
    .toSorted((first, second) => Number(second.isPrimary) - Number(first.isPrimary))
    .map((screen) => ({
      x: screen.availLeft,
      y: screen.availTop,
      width: screen.availWidth,
      height: screen.availHeight,
    }));
}

async function ownScreen(session: CDPSession): Promise<Rectangle> {
  const { result } = await session.send('Runtime.evaluate', {
    expression: '({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })',
    returnByValue: true,
  });
  return result.value;
}

export async function readWorkAreas({ anchor }: Browser): Promise<[Rectangle, ...Rectangle[]]> {
  if (!anchor) throw new Error('The browser has not been started');
  // Older browsers cannot list the displays; there only the primary one is known.
  const [primary, ...others] = await allScreens(anchor.session).catch(() => []);
  // A list that came back empty also ends here without a primary area.
  return [primary ?? (await ownScreen(anchor.session)), ...others];
}
