// @vitest-environment node
import { provideHttpClient, withFetch, withInterceptors, withNoXsrfProtection } from '@angular/common/http';
import { DOCUMENT } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { once } from 'node:events';
import { createServer, type IncomingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { firstValueFrom, type Observable } from 'rxjs';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import * as dsAdminApi from './device-storage-admin/ds-admin-api';
import * as pyxApi from './orders/pyx-api';
import * as uploadCollectorApi from './upload-collector/upload-collector-api';
import * as userApi from './user/user-api';
import * as webApi from './web/web-api';

/**
 * Holds the latest request only. The next request overwrites it, so a test must read what it needs
 * before it sends another.
 */
let received: { line: string; headers: IncomingHttpHeaders; body: Buffer<ArrayBuffer> };
let answer: Uint8Array | string;

/**
 * The body is read to its end before the answer goes out, so `received` is complete once the
 * client has its response.
 */
const server = createServer(async (request, response) => {
  received = {
    line: `${request.method} ${request.url}`,
    headers: request.headers,
    body: Buffer.from(await buffer(request)),
  };
  // No status is set, so Node answers 200. The body is whatever `answer` holds at this moment.
  response.setHeader('ETag', '7').end(answer);
});

/**
 * Lets the platform's own `Response` parse the multipart body. The original content type must be
 * passed along because it carries the boundary between the parts.
 */
async function receivedFiles(name: string): Promise<File[]> {
  const headers = { 'Content-Type': received.headers['content-type'] ?? '' };
  const form = await new Response(received.body, { headers }).formData();
  // Text fields come back as strings and are dropped here.
  return form.getAll(name).filter((part) => part instanceof File);
}

// Port 0 lets the system choose a free port. The hook waits for `listening` because the server has
// no address before that.
beforeAll(() => once(server.listen(0, '127.0.0.1'), 'listening'));
afterAll(() => void server.close());

// The answer is reset for each test because the firmware test replaces it with image bytes. The
// host can be worked out only here, once the server has its port.
beforeEach(() => {
  answer = '{}';
  const host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  // The API classes produce paths such as `/web/commands/remote/cancel`, and fetch in Node needs
  // an absolute URL, so the host is put in front.
  const toServer = withInterceptors([(request, next) => next(request.clone({ url: host + request.url }))]);
  // The test bed asks for a document even when nothing is rendered.
  const noDocument = { provide: DOCUMENT, useValue: { querySelectorAll: () => [] } };
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withFetch(), withNoXsrfProtection(), toServer), noDocument],
  });
});

// Each row gives the expected request line, the expected body and the call. The call is a function
// because `TestBed.inject` must wait until `beforeEach` has configured the test bed. The rows
// cover a bare string, a number and `false` as well as an array and an object; the string is
// expected without quotes, although the content type is JSON.
test.each<[string, string, () => Observable<unknown>]>([
  [
    'POST /user/collars/pass-ownership?id=7',
    'new@example.org',
    () => TestBed.inject(userApi.Collars).passOwnership(7, 'new@example.org'),
  ],
  ['POST /web/commands/remote/cancel', '31', () => TestBed.inject(webApi.Commands).cancelRemoteCommand(31)],
  [
    'PUT /user/account/userpreferences/headerhidden',
    'false',
    () => TestBed.inject(userApi.AccountAndPreferences).setHeaderHidden(false),
  ],
  [
    'DELETE /web/rest/movebank/account/forwarding-devices',
    '[1,2]',
    () => TestBed.inject(webApi.Movebank).removeForwardingFromDevices([1, 2]),
  ],
  [
    'POST /uploadCollector/customer-wildlife-event-upload',
    '{"gpsPositions":[]}',
    () => TestBed.inject(uploadCollectorApi.WildlifeEventUpload).customerWildlifeEventUpload({ gpsPositions: [] }),
  ],
])('%s carries %s', async (line, body, call) => {
  await firstValueFrom(call());
  expect([received.line, received.headers['content-type'], received.body.toString()]).toEqual([
    line,
    'application/json',
    body,
  ]);
});

// The line break must become `%0A` and the space `%20`, not a plus sign. The empty file checks
// that an attachment without content still gets its part.
test('an issue report has its texts in the query and one part for each attachment', async () => {
  const files = [new File(['a'], 'a.png'), new File([], 'empty.png')];
  await firstValueFrom(TestBed.inject(userApi.ReportIssues).reportIssue('two\nlines', 'v 1', 'Map', files));
  expect(received.line).toBe(
    'POST /user/report-issue?description=two%0Alines&applicationDescription=v%201&subject=Map',
  );
  expect((await receivedFiles('files')).map(({ name }) => name)).toEqual(['a.png', 'empty.png']);
});

test('a firmware image comes back byte for byte, whatever the caller accepts', async () => {
  // Holds every byte value from 0 to 255 once, so reading the image as text on the way would
  // change it and fail the test.
  const image = Uint8Array.from({ length: 256 }, (_, index) => index);
  const firmware = TestBed.inject(dsAdminApi.FirmwareVersions);
  await firstValueFrom(firmware.uploadBinary('v1', new Blob([image])));
  // The bytes that the server received become its next answer, so the comparison at the end covers
  // both the upload and the download. This has to happen before `getBinary`, which overwrites
  // `received`.
  answer = await (await receivedFiles('file'))[0].bytes();

  // `'response'` asks for the whole response, so that the status and the ETag can be checked too.
  // The JSON accept header must not lead to the body being parsed.
  const response = await firstValueFrom(
    firmware.getBinary('v1', 'response', false, { httpHeaderAccept: 'application/json' }),
  );
  expect([response.status, response.headers.get('ETag')]).toEqual([200, '7']);
  expect(await response.body?.bytes()).toEqual(image);
});

// The first argument, 7, is expected in the `If-Match` header and nowhere in the path.
test('a configuration update names the version that it replaces', async () => {
  await firstValueFrom(TestBed.inject(pyxApi.BffPyxWeb).updateOrderItemConfiguration(7, 'o', 1, 'c', {}));
  expect([received.line, received.headers['if-match']]).toEqual([
    'PUT /pyx-api/bff/web/orders/o/items/1/configurations/c',
    '7',
  ]);
});
