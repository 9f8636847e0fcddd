/*
 * Runs the share client against a test server that records its requests and gives the answers each
 * test sets up. Most tests script the answers in the order in which the client asks, then check
 * the requests, the reported progress or the files on disk. The checks count requests from the
 * start of a test, so the recorded list has to be empty when one begins.
 */
import { randomBytes } from 'node:crypto';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { zstdCompressSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { answer } from '#desktop/sync/testing/recording-server';
import { useShareServer } from '../testing/use-share-server';
import { AdminShareService as share } from './admin-share.service';

const { server, home } = await useShareServer();
/**
 * The space and the "#" must be encoded; a bare "#" would end the path of the URL.
 */
const name = 'ACC #1.bin';
/**
 * Random bytes hardly compress, so the zstd form also stays well above the 100,000 bytes that the
 * cancelled download receives. The size makes an upload take several reads.
 */
const content = randomBytes(300_000);
/**
 * A function, so that the folder is read from the configuration at the time of the call.
 */
const localFile = () => join(home.config.db.motionBinPath, name);
const asked = () => server.requests.map(({ method, url }) => `${method} ${url}`);

/** Answers the requests in turn: a number as a status, anything else as JSON. */
function answerWith(...answers: unknown[]): void {
  server.respond = (response) => {
    // Once the answers are used up, further requests get status 200 with an empty body.
    const next = answers.shift();
    response.writeHead(typeof next === 'number' ? next : 200, { 'content-type': 'application/json' });
    response.end(typeof next === 'number' ? '' : JSON.stringify(next));
  };
}

test('an upload is streamed, and ends when the server has processed it', async () => {
  writeFileSync(localFile(), content);
  // The 404 answers the status probe, the empty object the upload itself, and the last two the
  // polling.
  answerWith(404, {}, { status: 'PROCESSING' }, { status: 'COMPLETED' });
  const progress: number[] = [];
  await share.uploadBin(name, (percent) => progress.push(percent));
  expect([asked()[1], asked().length]).toEqual(['POST /file/ACC%20%231.bin?async=true', 4]);
  expect(server.requests[1].body.equals(content)).toBe(true);
  // The file is read in pieces of 65,536 bytes: the first gives 65,536 / 300,000 * 98, rounded to
  // 21, and the fifth reaches 98. Then 99 marks the wait for the server and 100 the end.
  expect(progress).toEqual([0, 21, 43, 64, 86, 98, 99, 100]);
});

test.each([
  { next: { status: 'BROKEN' }, error: `Upload processing failed for ${name}` },
  { next: { status: 'BROKEN', error: 'disk full' }, error: 'disk full' },
  { next: 404, error: 'Admin Share file/status/ACC%20%231.bin error! status: 404' },
])('a file that is being processed is not sent again, and fails with "$error"', async (expected) => {
  answerWith({ status: 'PROCESSING' }, expected.next);
  await expect(share.uploadBin(name)).rejects.toBe(expected.error);
  expect(asked().join()).not.toContain('POST');
});

test('an upload can be cancelled half-way', async () => {
  writeFileSync(localFile(), content);
  answerWith(404, {});
  const canceller = new AbortController();
  // The second piece brings 43 percent, the first value above 40, so the abort comes while data is
  // still being sent.
  const upload = share.uploadBin(name, (percent) => percent > 40 && canceller.abort(), canceller.signal);
  await expect(upload).rejects.toBe('cancel');
});

test('a download is decompressed, and a cancelled one leaves the earlier file as it was', async () => {
  const compressed = zstdCompressSync(content);
  const headers = { 'content-disposition': 'attachment; filename="a.bin.zst"', 'content-length': compressed.length };
  server.respond = (response) => response.writeHead(200, headers).end(compressed);
  await share.downloadBin(name);
  // The response is not ended, so the download stays open until it is cancelled.
  server.respond = (response) => response.writeHead(200, headers).write(compressed.subarray(0, 100_000));
  const canceller = new AbortController();
  const download = share.downloadBin(name, (percent) => percent > 0 && canceller.abort(), canceller.signal);
  await expect(download).rejects.toBe('cancel');
  // The listing also proves that no ".part" file stays behind.
  expect(readdirSync(home.config.db.motionBinPath)).toEqual([name]);
  expect(readFileSync(localFile()).equals(content)).toBe(true);
});

test('a SharePoint transfer reaches 100 only when it is complete', async () => {
  answerWith({}, { status: 'QUEUED', percent: 0 }, { status: 'COPYING', percent: 100 }, { status: 'COMPLETED' });
  const progress: number[] = [];
  await share.uploadSharepointBin(name, (percent) => progress.push(percent));
  // The queued 0 is not reported, and the 100 of a copy still running is held at 99.
  expect(progress).toEqual([1, 99, 100]);
});

test.each(['../a.bin', 'a\\b', '..', '.'])('the name %s reaches neither the server nor the disk', async (bad) => {
  // The methods are called detached from their class, which works because they refer to
  // AdminShareService and not to "this".
  for (const operation of [share.uploadBin, share.downloadBin, share.deleteBin, share.deleteSharepointBin]) {
    await expect(operation(bad)).rejects.toBe('invalid input');
  }
  expect(asked()).toEqual([]);
});

test('queries carry only what is given', async () => {
  const files = [5, 6].map((collarId) => ({ name, collarId, dataType: 'ACC' }));
  server.respond = answer(files);
  expect((await share.getData({ collarIds: [6] })).bins).toEqual([{ ...files[1], isShared: true }]);
  await share.getCalibrations({ collarId: 5, accSessionId: 0 });
  await share.getCalibrations();
  // The session id 0 is left out of the query. The two skipped requests belong to getData.
  expect(asked().slice(2)).toEqual(['GET /calibration?collarId=5', 'GET /calibration']);
});
