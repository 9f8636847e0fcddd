/** What the feed, a JSON document, says of the newest version. */
export interface Release {
  version: string;
  /** Of the installer; it may be relative to the feed's. */
  url: string;
  /** The installer's SHA-256, in hexadecimal digits. */
  sha256: string;
}

const loopbackHosts = ['127.0.0.1', 'localhost', '[::1]'];

export function parseRelease(feed: unknown): Release {
  const { version, url, sha256 } = Object(feed);
  if (!/^\d+(\.\d+)*$/.test(version) || typeof url !== 'string' || !/^[\da-f]{64}$/i.test(sha256)) {
    throw new Error('The update feed lacks a version, an address or a checksum.');
  }
  return { version: String(version), url, sha256: String(sha256).toLowerCase() };
}

export const isNewer = (version: string, than: string): boolean =>
  version.localeCompare(than, 'en', { numeric: true }) > 0;

/** A checksum proves nothing when anyone on the way can change it. */
export function checkTrusted(address: string): void {
  const { protocol, hostname } = new URL(address);
  if (protocol !== 'https:' && !loopbackHosts.includes(hostname)) {
    throw new Error(`The update feed must use HTTPS: ${address}`);
  }
}
