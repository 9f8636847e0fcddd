/*
 * Answers a few support requests: the map key, a search in a fixed list of order numbers, and
 * issue reports and JSON logs. The last two are kept as letters in the cloud's state.
 */
import { hash } from 'node:crypto';
import { substituteMapKey } from '#common/map-key';
import type { MapKeyDto } from '#common/records/account/map-identity';
import type { Call, Route } from '../route';

export const MAP_KEY = 'demo-map-key';

const processIds = ['2025-10417', '2025-10452', '2025-11038', '2026-10023', '2026-10291', '2026-10764'];

async function reportIssue(call: Call): Promise<void> {
  // The texts come in the query and the files in the form body. A missing text refuses the request
  // before the body is read.
  const [subject, description, applicationDescription] = ['subject', 'description', 'applicationDescription'].map(
    (name) => call.query(name),
  );
  const { files = [] } = await call.request.parseBody({ all: true });
  // One file arrives alone and several as an array; wrapping and flattening treats both alike, and
  // text fields are dropped.
  const parts = [files].flat().filter((file) => file instanceof File);
  const attachments = await Promise.all(
    parts.map(async (file) => ({
      name: file.name,
      type: file.type,
      size: file.size,
      sha256: hash('sha256', await file.bytes()),
    })),
  );
  // Only a digest and the file details are kept, as the state is saved as JSON.
  const content = { subject, description, applicationDescription, files: attachments };
  call.state.letters.push({ kind: 'issue', email: call.email, content });
}

function addJsonLog(call: Call): void {
  call.state.letters.push({ kind: 'jsonLog', email: call.email, content: call.body() });
}

function findOrders(call: Call) {
  const part = call.query('fakturaIdSubstring');
  // The part may occur anywhere: 2026 finds three ids, 1029 only 2026-10291.
  return processIds.filter((id) => id.includes(part)).map((fakturaId) => ({ fakturaId }));
}

export const supportRoutes: Route[] = [
  ['GET', '/web/gmak', (): MapKeyDto => ({ k: substituteMapKey(MAP_KEY) })],
  ['POST', '/user/report-issue', reportIssue],
  ['POST', '/user/json-logs', addJsonLog],
  ['GET', '/pyx-api/admin/orders/byProcessIdContains', findOrders],
];
