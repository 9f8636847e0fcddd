/*
 * Builds the web pages for the browser and for the phone, with ten minutes for each, unless
 * `E2E_SKIP_PAGES` is set.
 */
import { test as setup } from '@playwright/test';
import { buildWeb } from '../../scripts/build/web';

for (const configuration of ['browser', 'phone'] as const) {
  setup(`build the pages for the ${configuration}`, async () => {
    setup.setTimeout(600_000);
    if (!process.env['E2E_SKIP_PAGES']) await buildWeb(configuration);
  });
}
