import type { ServerResponse } from 'node:http';

export const pageSettingsPath = '/assets/env.js';

/** Answers with the script from which the pages take the addresses of their servers. */
export function sendPageSettings(response: ServerResponse, settings: object): void {
  response.writeHead(200, { 'Content-Type': 'text/javascript; charset=utf-8', 'Cache-Control': 'no-cache' });
  response.end(`window.env = ${JSON.stringify(settings)};\n`);
}
