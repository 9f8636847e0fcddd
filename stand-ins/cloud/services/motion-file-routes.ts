/*
 * Lists shared motion files and serves their download in two stages. A signed-in user gets an
 * address only for files of collars on which they have a role. The address carries a signature
 * over the file name, and the download route, which needs no sign-in, checks that instead of a
 * role.
 */
import { zstdCompressSync } from 'node:zlib';
import { type SharedMotionFile, sharedMotionFiles } from '../../demo/shared-motion-files';
import { signature } from '../account/tokens';
import { roleOf } from '../items/access';
import { refuse } from '../refusal';
import type { Call, OpenCall, Route } from '../route';

const BASE = '/web/devices/collars/shared-motion-files';

/**
 * Keyed by the file object, so an entry can be collected together with its file, and another
 * object for the same file is compressed anew.
 */
const packedFiles = new WeakMap<SharedMotionFile, Uint8Array<ArrayBuffer>>();

function packed(file: SharedMotionFile): Uint8Array<ArrayBuffer> {
  const bytes = packedFiles.get(file) ?? new Uint8Array(zstdCompressSync(file.content()));
  packedFiles.set(file, bytes);
  return bytes;
}

/**
 * The caller chooses the list to search, so a file outside the user's collars gives the same 404
 * as one that does not exist.
 */
function named(call: OpenCall, files: SharedMotionFile[]): SharedMotionFile {
  return files.find(({ record }) => record.name === call.param('name')) ?? refuse(404, 'The file was not found.');
}

function filesOf(call: Call): SharedMotionFile[] {
  return sharedMotionFiles(call.store).filter(({ record }) => roleOf(call, 'collar', record.collarId));
}

/** The address carries its own proof, because the download is made without a token. */
function downloadUrl(call: Call) {
  const { name } = named(call, filesOf(call)).record;
  // The signed text must stay identical to the one in download, or every address is refused.
  const proof = signature(call.state.tokens, `file ${name}`);
  return { downloadUrl: `${call.origin}/files/motion/${encodeURIComponent(name)}?proof=${proof}` };
}

function download(call: OpenCall): Response {
  if (call.query('proof') !== signature(call.state.tokens, `file ${call.param('name')}`))
    refuse(403, 'The address is not valid.');
  const bytes = packed(named(call, sharedMotionFiles(call.store)));
  return new Response(bytes, {
    headers: { 'Content-Type': 'application/zstd', 'Content-Length': String(bytes.length) },
  });
}

export const motionFileRoutes: Route[] = [
  ['GET', BASE, (call) => filesOf(call).map(({ record }) => record)],
  ['GET', `${BASE}/:name/download-url`, downloadUrl],
];

export const motionFileDownloadRoutes: Route<OpenCall>[] = [['GET', '/files/motion/:name', download]];
