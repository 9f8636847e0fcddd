import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, extname, isAbsolute, join, relative, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';

const mediaTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.wasm': 'application/wasm',
  '.pdf': 'application/pdf',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** The build puts a hash of their content into these names, so the browser may keep them, and their compiled code. */
const hashedName = /^(chunk|main|styles)-[\w-]{8}\.(js|css)$/;

export function isInside(folder: string, file: string): boolean {
  const path = relative(folder, file);
  return path.split(sep)[0] !== '..' && !isAbsolute(path);
}

/** The file that an address path names within a folder; nothing when there is none or it would lie outside. */
export async function findFile(folder: string, addressPath: string): Promise<string | undefined> {
  try {
    const file = join(folder, decodeURIComponent(addressPath));
    return isInside(folder, file) && (await stat(file)).isFile() ? file : undefined;
  } catch {
    return undefined;
  }
}

/** The entry page stands in for every route, but not for a missing script or picture. */
export async function findRoute(
  folder: string,
  entryPage: string,
  addressPath: string,
  request: IncomingMessage,
): Promise<string | undefined> {
  const isRoute = !extname(addressPath) || request.headers['sec-fetch-dest'] === 'document';
  return isRoute ? findFile(folder, entryPage) : undefined;
}

export async function sendFile(response: ServerResponse, file: string | undefined): Promise<void> {
  if (!file) {
    response.writeHead(404).end();
    return;
  }
  response.writeHead(200, {
    'Content-Type': mediaTypes[extname(file)] ?? 'application/octet-stream',
    'Cache-Control': hashedName.test(basename(file)) ? 'max-age=31536000, immutable' : 'no-cache',
    'X-Content-Type-Options': 'nosniff',
  });
  await pipeline(createReadStream(file), response);
}
