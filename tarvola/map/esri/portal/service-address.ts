/** The address without query, fragment and closing slashes. Throws when it cannot be that of a feature service. */
export function normalizeServiceUrl(address: string): string {
  const text = address.trim().split(/[?#]/)[0].replace(/\/+$/, '');
  const url = URL.parse(text);
  if (!url) throw new Error('URL is not valid');
  if (!['http:', 'https:'].includes(url.protocol)) throw new Error('URL must be http(s)');
  if (!url.pathname.includes('/rest/services/')) throw new Error('URL is not an ArcGIS feature service');
  return text;
}

export function serviceNameFromUrl(address: string): string {
  const pieces = address.split('/').filter(Boolean);
  if (/^(Feature|Map)Server$/i.test(pieces.at(-1) ?? '')) pieces.pop();
  return pieces.at(-1) ?? 'Service';
}

export function layerUrl({ serviceUrl, layerId }: { serviceUrl: string; layerId: number }): string {
  return `${serviceUrl}/${layerId}`;
}

/** The same address with this token in place of any other, or with none. */
export function withToken(address: string, token: string | undefined): string {
  const url = new URL(address);
  if (token) url.searchParams.set('token', token);
  else url.searchParams.delete('token');
  return url.href;
}

export function jsonUrl(address: string, token?: string, parameters: Record<string, string> = {}): string {
  return withToken(`${address}?${new URLSearchParams({ f: 'json', ...parameters })}`, token);
}
