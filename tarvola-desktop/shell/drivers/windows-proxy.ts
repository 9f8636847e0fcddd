import type { Proxy } from '#desktop/sync/rest/direct-road';
import { runTool } from './run-tool';

const internetSettings = String.raw`HKCU\Software\Microsoft\Windows\CurrentVersion\Internet Settings`;

/** The proxy of the user's Internet settings. */
export async function winInetProxy(): Promise<Proxy | undefined> {
  const query = (value: string) => runTool('reg', 'query', internetSettings, '/v', value);
  const enabled = /ProxyEnable\s+REG_DWORD\s+(0x[\da-fA-F]+)/.exec(await query('ProxyEnable'));
  if (Number(enabled?.[1]) !== 1) return undefined;
  return firstHttpProxy(/ProxyServer\s+REG_SZ[ \t]+(.*)/i.exec(await query('ProxyServer'))?.[1]);
}

/** The proxy of the system-wide HTTP settings. Only the English label is recognised. */
export async function winHttpProxy(): Promise<Proxy | undefined> {
  const output = await runTool('netsh', 'winhttp', 'show', 'proxy');
  return firstHttpProxy(/Proxy Server[^:\r\n]*:(.*)/i.exec(output)?.[1]);
}

/** Reads "host:port" or "http=host:port;https=host:port". */
function firstHttpProxy(serverList = ''): Proxy | undefined {
  const entries = serverList
    .split(';')
    .map((entry) => entry.trim())
    .filter(Boolean);
  const entry = entries.find((candidate) => /^http=/i.test(candidate)) ?? entries.at(0) ?? '';
  const [host, digits] = entry.replace(/^\w+=/, '').split(':');
  const port = Number(digits);
  return host && port > 0 && URL.canParse(`http://${host}:${port}`) ? { host, port } : undefined;
}
