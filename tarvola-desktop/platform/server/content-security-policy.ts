import { defaultMapScriptHost } from '#common/map-script-host';
import { applicationHost } from '../origin';

/** Only our own files run as scripts. Map tiles and portals are the user's choice, so data may come from any host. */
const ownSources = {
  'default-src': "'self'",
  'script-src': "'self'",
  'style-src': "'self' 'unsafe-inline'",
  'img-src': 'http: https: data: blob:',
  'font-src': "'self' data:",
  'connect-src': `http: https: data: blob: ws://${applicationHost}`,
  'worker-src': "'self' blob:",
  'frame-src': 'http: https:',
  'frame-ancestors': "'self'",
  'object-src': "'none'",
  'base-uri': "'self'",
};

const policyOf = (sources: object) =>
  Object.entries(sources)
    .map((directive) => directive.join(' '))
    .join('; ');

export const strictPolicy = policyOf(ownSources);

/** What the documentation of the map provider's script names. */
const providerSources = {
  scripts: 'https://*.googleapis.com https://*.gstatic.com',
  styles: 'https://fonts.googleapis.com',
  fonts: 'https://fonts.gstatic.com',
};

/** The page settings that say how the maps get their ground. */
export interface MapSettings {
  mapTilesUrl?: string;
  mapScriptHost?: string;
}

/** Also lets in the map provider's script, unless the maps do without it. */
export function applicationPolicy({ mapTilesUrl, mapScriptHost: host = defaultMapScriptHost }: MapSettings): string {
  if (mapTilesUrl || !host) return strictPolicy;
  const { scripts, styles, fonts } =
    host === defaultMapScriptHost ? providerSources : { scripts: host, styles: host, fonts: host };
  return policyOf({
    ...ownSources,
    'script-src': `${ownSources['script-src']} ${scripts} blob: 'unsafe-eval'`,
    'style-src': `${ownSources['style-src']} ${styles}`,
    'font-src': `${ownSources['font-src']} ${fonts}`,
  });
}
