import type { BrowserContext } from '@playwright/test';

/** A name that does harm wherever it is taken for HTML. */
export const markupName = '<img src=x onerror=alert(1)>';

/** Collects the requests for that name's image, which a page makes as soon as it takes the name for HTML. */
export function watchForMarkup(context: BrowserContext): string[] {
  const requests: string[] = [];
  context.on('request', (request) => {
    if (request.url().endsWith('/x')) requests.push(request.url());
  });
  return requests;
}
