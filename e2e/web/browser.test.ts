import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '#stand-ins/demo/accounts';
import { accessibilityFindings } from '../support/accessibility';
import { openTab, row, tick } from '../support/controls';
import { openPage } from '../support/navigate';
import { expect, signInAt, test } from '../support/web-fixtures';

test('signs in, loads over REST with the token, keeps a deep address over a reload, and signs out', async ({
  page,
  cloud,
}) => {
  await signInAt(page, '/collars/41001');
  // The reload drops all state held in memory, so the address and the sign-in both have to survive
  // outside it.
  await page.reload();
  await expect(page).toHaveTitle('Collars');
  await expect(page).toHaveURL(/\/collars\/41001$/);
  await expect(page.locator('#notifications-btn')).toBeVisible();
  await openTab(page, 'Map');
  await expect(page.locator('.leaflet-tile-pane img').first()).toBeVisible();

  const loads = (await cloud.steer('requests', '^/(web|user)/')).filter(({ method }) => method === 'GET');
  expect(loads.map(({ path }) => path)).toEqual(
    expect.arrayContaining([expect.stringMatching(/dashboard/), '/web/gmak']),
  );
  // Comparing the offending requests with an empty list, rather than counting them, makes a
  // failure show which ones lacked the token.
  expect(loads.filter(({ headers }) => !headers['authorization']?.startsWith('Bearer '))).toEqual([]);

  await page.locator('#account-btn').click();
  await page.getByRole('menuitem', { name: 'Profile' }).click();
  await expect(page.getByLabel('Email')).toHaveValue(DEMO_EMAIL);
  expect(await accessibilityFindings(page)).toEqual([]);

  await page.locator('#account-btn').click();
  await page.getByRole('menuitem', { name: 'Logout' }).click();
  await expect(page.getByLabel('Password')).toBeVisible();
});

test('denies a permission request from the bell, and reports an issue with the images that are left', async ({
  signedInPage: page,
  cloud,
}) => {
  await page.locator('#notifications-btn').click();
  const request = page.getByText(new RegExp(`${COLLEAGUE_EMAIL} requested .* role for collar ID 41002`));
  await expect(request).toBeVisible();
  expect(await accessibilityFindings(page)).toEqual([]);
  await page.getByRole('button', { name: 'Deny' }).click();
  // The count disappears once no request is left to answer.
  await expect(page.locator('#notifications-count')).toBeHidden();

  await page.locator('#help-btn').click();
  await page.getByRole('menuitem', { name: 'Report Issue' }).click();
  await page.getByLabel('Subject').fill('Tracks');
  await page.getByLabel('Leave a comment').fill('The tracks are gone.');
  // Each file's content is simply its own name; the type is declared and not derived from the
  // bytes.
  const image = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) });
  await page.locator('input[type=file]').setInputFiles(['one.png', 'two.png', 'three.png'].map(image));
  // `nth` counts from 0, so this presses the second image's button and takes away "two.png", which
  // leaves "one.png" and "three.png" for the letter.
  await page.locator('quillmark-image-input button').nth(1).click();
  await page.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  expect(JSON.stringify(await cloud.steer('letters')).match(/\w+\.png/g)).toEqual(['one.png', 'three.png']);
});

test('the pages open for a cloud that leaves out what is empty', async ({ page, cloud }) => {
  // This has to come before the sign-in, so that the very first answers already leave the empty
  // members out.
  await cloud.steer('writeEmptyMembersAs', 'absent');
  await signInAt(page, '/collars');
  await expect(row(page, '41004')).toBeVisible();
  await openPage(page, '/commands', 'Commands');
  await tick(page, 'Collar 41004');
  await expect(page.getByText('No data to display.')).toBeVisible();
  await openPage(page, '/map', 'Map');
  await tick(page, 'Collar 41001');
  await expect(page.locator('.marker-cluster').first()).toBeVisible();
});

test('the unsubscribe page stands alone and sends its one request without a sign-in', async ({
  page,
  cloud,
  expectedErrors,
}) => {
  // The token runs out an hour from now (3,600,000 ms), long after the test has ended.
  const token = await cloud.steer('unsubscribeToken', { rv: DEMO_EMAIL, exp: Date.now() + 3_600_000, collar: 41001 });
  // The order matters: the four failures come first, and the entry without a status meets no
  // fault, so it shows the success text.
  const answers = [
    { status: 400, text: 'This unsubscribe link is invalid.' },
    { status: 410, text: 'This unsubscribe link has expired.' },
    { status: 503, text: 'Unsubscribing is temporarily unavailable. Please try again later.' },
    { status: 500, text: 'Something went wrong. Please try again.' },
    { text: `${DEMO_EMAIL} will no longer receive TARVOLA notification emails for device 41001.` },
  ];
  // The browser logs a console error for each failed answer, and the `page` fixture would fail the
  // test over it.
  expectedErrors.push(/Failed to load resource.*unsubscribe/);

  for (const { status, text } of answers) {
    // Each fault is meant for one request only, so that none is left over for the next round.
    if (status) await cloud.steer('addFault', { path: 'unsubscribe', method: 'POST', status, times: 1 });
    // The page is opened afresh in each round, which clears the message of the round before. The
    // token is encoded because it travels in the query string.
    await page.goto(`/Unsubscribe?token=${encodeURIComponent(token)}`);
    await page.getByRole('button', { name: 'Unsubscribe only from this device' }).click();
    await expect(page.getByText(text)).toBeVisible();
  }

  await expect(page.locator('quillmark-tarvola-header')).toHaveCount(0);
  expect(await accessibilityFindings(page)).toEqual([]);
  // `OPTIONS` requests are the browser's own preflights for calls to another origin, not something
  // the page sends by itself.
  const sent = (await cloud.steer('requests')).filter(({ method }) => method !== 'OPTIONS');
  // One request per answer, five in all, each without an authorization header. The list covers all
  // paths, so any further call to the cloud would fail here too.
  expect(sent.map(({ path, headers }) => [path, headers['authorization']])).toEqual(
    answers.map(() => ['/notification-service/unsubscribe', undefined]),
  );
});

test('a page that could not be fetched says so, and opens at the next try', async ({
  signedInPage: page,
  expectedErrors,
}) => {
  // Covers both traces of the failure: the browser's own network error and the rejected dynamic
  // import.
  expectedErrors.push(/ERR_FAILED|dynamically imported module/);
  // The dashboard is already loaded at this point, so aborting scripts hits only those that are
  // fetched from now on, such as the one for the Animals page.
  await page.route('**/*.js', (route) => route.abort());
  await page.getByRole('link', { name: 'Animals' }).click();
  await expect(page.getByText('This could not be loaded.')).toBeVisible();
  // The second click succeeds only if the page asks for the script again instead of keeping the
  // failed import.
  await page.unroute('**/*.js');
  await page.getByRole('link', { name: 'Animals' }).click();
  await expect(page).toHaveTitle('Animals');
});
