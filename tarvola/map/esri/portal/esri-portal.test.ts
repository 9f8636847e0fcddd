/*
 * Runs the portal service and the add dialog against a faked `fetch`, so address parsing, token
 * handling and error texts are tested together. `useArcGis` sets up a new portal and shell before
 * each test, and `serveJson` supplies the answers and returns a live list of requested addresses.
 * Who is signed in matters: without `signIn` a refusal asks for an account, after it for a new
 * session.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { click, eventually, openDialog, texts, type } from '#web/shared/testing/screen';
import { EsriAddFeatureLayerDialogComponent } from '../dialogs/add-feature-layer/esri-add-feature-layer-dialog.component';
import { portalUrl, serveJson, useArcGis } from '../testing/use-arcgis';
import { EsriPortalService } from './esri-portal.service';

const { signIn } = useArcGis();
const portal = () => TestBed.inject(EsriPortalService);
const service = `${portalUrl}/rest/services/Wildlife/FeatureServer`;
/**
 * Sent with status 200, so it is the code in the body that marks the refusal.
 */
const tokenRequired = { error: { code: 499 } };
const tokenOf = (url: URL) => url.searchParams.get('token');

// The first address has spaces, a closing slash, a query and a fragment to lose. Its first layer
// has neither id, name nor type, so it becomes layer 0 with a label made from the service name,
// and the raster layer is left out. In the second, the 3 moves from the address to `layerId`.
test.each([
  {
    address: ` ${service}/?f=pjson#top`,
    answer: { layers: [{}, { id: 1, type: 'Raster Layer' }] },
    layerId: 0,
    label: 'Wildlife – Layer 0',
  },
  { address: `${service}/3`, answer: { name: 'Dens' }, layerId: 3, label: 'Dens' },
])('$address resolves to $label', async ({ address, answer, layerId, label }) => {
  serveJson(() => answer);
  expect(await portal().resolve(address)).toEqual([{ serviceUrl: service, layerId, label, public: true }]);
});

test.each([
  ['ftp://a.example/rest/services/A', {}, 'URL must be http(s)'],
  [portalUrl, {}, 'URL is not an ArcGIS feature service'],
  [service, {}, 'URL is not a feature layer'],
  [service, { layers: [{ type: 'Group Layer' }] }, 'The service has no feature layers'],
  [service, { error: { code: 400, message: 'Invalid URL' } }, 'Invalid URL'],
  [service, tokenRequired, 'This feature layer requires an ArcGIS account.'],
])('%s answering %j fails', async (address, answer, text) => {
  serveJson(() => answer);
  await expect(portal().resolve(address)).rejects.toThrow(text);
});

test('a private service gets the token, a fresh one when that is refused, and a foreign host never', async () => {
  await signIn();
  // Just one token is accepted, so the first refused round ends well at "token-2" and a later
  // round must fail.
  const requests = serveJson((url) => (tokenOf(url) === 'token-2' ? { name: 'Dens' } : tokenRequired));
  await expect(portal().resolve('https://evil.example/rest/services/A/0')).rejects.toThrow('only sent to your portal');
  // `splice` empties the live list, so that the next check sees the requests to the portal alone.
  expect(requests.splice(0).map(tokenOf)).toEqual([null]);

  await expect(portal().resolve(`${service}/0`)).rejects.toThrow('Your ArcGIS session is no longer valid.');
  // Without a token the layer is refused; "token-1" is refused too, and its replacement "token-2"
  // gets the description. The next request fails with "token-1", with the new "token-3" and at
  // last without any, which ends in the session error.
  expect(requests.map(tokenOf)).toEqual([null, 'token-1', 'token-2', 'token-1', 'token-3', null]);
});

test("without a legend of the service's, the entries come from the renderer", async () => {
  const item = (label: string) => ({ label, symbol: { imageData: 'AAAA' } });
  // Unique values are expected before class breaks, and the entry without a symbol is dropped.
  const renderer = { classBreakInfos: [item('Few'), { label: 'No symbol' }], uniqueValueInfos: [item('Lynx')] };
  serveJson(({ pathname }) =>
    pathname.endsWith('/legend') ? { error: { code: 400 } } : { drawingInfo: { renderer, transparency: 20 } },
  );
  expect(await portal().legend(service, 0, true)).toMatchObject({
    transparency: 20,
    entries: [{ label: 'Lynx', imageData: 'AAAA', contentType: 'image/png', width: 20 }, { label: 'Few' }],
  });
});

test('the add dialog previews only the latest address, and closes with its layers', async () => {
  // Holds back the answer for layer 1 until layer 2 is on the screen.
  const slow = Promise.withResolvers<object>();
  const requests = serveJson(({ pathname }) => (pathname.endsWith('/1') ? slow.promise : { name: 'Dens' }));
  const dialog = await openDialog(EsriAddFeatureLayerDialogComponent);
  await click('URL');
  await type('input', `${service}/1`);
  // The first request must be under way before the address changes, or there would be no late
  // answer to test.
  await eventually(() => expect(requests).toHaveLength(1));
  await type('input', `${service}/2`);
  await eventually(() => expect(texts('li')).toEqual(['Dens']));
  slow.resolve({ name: 'Late' });
  await eventually(() => expect(requests).toHaveLength(4));

  await click('Add');
  expect(await dialog.result()).toMatchObject([{ layerId: 2, label: 'Dens' }]);
});
