import type { LegendEntry } from '../../shared/external-map-layers';
import type { EsriRenderer } from '../content/legend-entries';

/** A failure that a sign-in, or a new one, can cure. */
export class EsriAuthRequiredError extends Error {
  override name = 'EsriAuthRequiredError';
}

export interface PortalSearchResult {
  title: string;
  url: string;
  snippet?: string;
}

export interface ResolvedFeatureLayer {
  /** Without query, closing slash and layer number. */
  serviceUrl: string;
  layerId: number;
  label: string;
  /** Loads without a token. */
  public: boolean;
  copyrightText?: string;
}

export interface SearchAnswer {
  results?: Partial<PortalSearchResult>[];
}

/** Of a service, which has `layers`, or of one layer. */
export interface Description {
  id?: number;
  name?: string;
  copyrightText?: string;
  layers?: { id?: number; name?: string; type?: string }[];
  drawingInfo?: { renderer?: EsriRenderer; transparency?: number };
}

export interface LegendAnswer {
  layers?: { layerId: number; legend?: LegendEntry[] }[];
}
