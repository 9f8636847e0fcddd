/*
 * Asks ArcGIS for services, layers and legends, and settles whether a token goes along. `resolve`
 * finds out whether an address answers without a token, reads its description and then fetches one
 * feature, since a description alone does not prove access. The `public` flag that it answers can
 * later be given to `legend`, which then leaves the token out. A failed request fails the call,
 * except when probing without a token or when a service has no legend.
 */
import { inject, Injectable } from '@angular/core';
import { environment } from '#web/core/environment/environment';
import type { LayerLegend, LegendEntry } from '../../shared/external-map-layers';
import { rendererLegendEntries } from '../content/legend-entries';
import { EsriRequestsService } from './esri-requests.service';
import {
  type Description,
  EsriAuthRequiredError,
  type LegendAnswer,
  type PortalSearchResult,
  type ResolvedFeatureLayer,
  type SearchAnswer,
} from './portal-types';
import { jsonUrl, layerUrl, normalizeServiceUrl, serviceNameFromUrl } from './service-address';

type NamedLayer = Pick<ResolvedFeatureLayer, 'serviceUrl' | 'layerId' | 'label'>;

function layersOf(address: string, { layers, name, id }: Description): NamedLayer[] {
  if (layers) {
    // A layer without a type counts as a feature layer; one of another type is left out.
    const featureLayers = layers.filter(({ type }) => !type || type === 'Feature Layer');
    if (featureLayers.length === 0) throw new Error('The service has no feature layers');
    const serviceName = name || serviceNameFromUrl(address);
    return featureLayers.map((layer) => {
      const layerId = layer.id ?? 0;
      // An unnamed layer 2 of the service `Dens` is labelled "Dens – Layer 2".
      return { serviceUrl: address, layerId, label: layer.name || `${serviceName} – Layer ${layerId}` };
    });
  }
  if (!name) throw new Error('URL is not a feature layer');
  // An address that ends in `/FeatureServer/3` is split into the service and layer 3. Without a
  // number at the end the whole address is the service, and the layer is 0 unless the description
  // gives an `id`.
  const [, serviceUrl = address, number = 0] = /^(.*)\/(\d+)$/.exec(address) ?? [];
  return [{ serviceUrl, layerId: id ?? Number(number), label: name }];
}

/** Finds feature services and reads what they tell of their layers. */
@Injectable({ providedIn: 'root' })
export class EsriPortalService {
  private readonly requests = inject(EsriRequestsService);

  async search(text: string): Promise<PortalSearchResult[]> {
    if (!text.trim()) return [];
    const address = `${environment.esriPortalUrl}/sharing/rest/search`;
    const parameters = { num: '10', q: `${text.trim()} AND (type:"Feature Service" OR type:"Feature Layer")` };
    const token = await this.requests.optionalToken(address);
    const { results } = await this.requests.fetchJson<SearchAnswer>(jsonUrl(address, token, parameters));
    // A result without an address could not be added, so it is dropped.
    return (results ?? []).flatMap(({ title, url, snippet }) =>
      url ? { title: title || 'Untitled', url, snippet } : [],
    );
  }

  /** The layers behind the address of a service or of one layer; at least one. */
  async resolve(typedAddress: string): Promise<ResolvedFeatureLayer[]> {
    const address = normalizeServiceUrl(typedAddress);
    const ownToken = await this.requests.optionalToken(address);
    // With no token to send there is nothing to probe, and the service counts as public; if it
    // does need one, the requests below fail.
    const isPublic = !ownToken || (await this.probeTokenlessAccess(address));
    const token = isPublic ? undefined : ownToken;
    const description = await this.requests.fetchJson<Description>(jsonUrl(address, token));
    const layers = layersOf(address, description);
    // The first layer stands for all of them. A refusal here fails the whole call, so no layer is
    // answered that could not be read.
    await this.probeLayerAccess(layers[0].serviceUrl, layers[0].layerId, token);
    const copyrightText = description.copyrightText?.trim() || undefined;
    return layers.map((layer) => ({ ...layer, public: isPublic, copyrightText }));
  }

  async legend(serviceUrl: string, layerId: number, isPublic: boolean): Promise<LayerLegend> {
    const token = isPublic ? undefined : await this.requests.optionalToken(serviceUrl);
    const entries = await this.serviceLegend(serviceUrl, layerId, token);
    // Needed even when the service has a legend, because the transparency is found only here.
    const { drawingInfo } = await this.requests.fetchJson<Description>(
      jsonUrl(layerUrl({ serviceUrl, layerId }), token),
    );
    return {
      entries: entries.length > 0 ? entries : rendererLegendEntries(drawingInfo?.renderer),
      transparency: drawingInfo?.transparency ?? undefined,
    };
  }

  /**
   * A failure of whatever kind, a lost connection included, answers false, and `resolve` then
   * treats the service as private.
   */
  probeTokenlessAccess(serviceUrl: string): Promise<boolean> {
    return this.requests.requestJson(jsonUrl(serviceUrl)).then(
      () => true,
      () => false,
    );
  }

  /** A service may describe a layer and still refuse its features. */
  async probeLayerAccess(serviceUrl: string, layerId: number, token?: string): Promise<void> {
    // The condition holds for each record, and the limit of one keeps the answer small.
    const oneFeature = { where: '1=1', outFields: '*', resultRecordCount: '1' };
    await this.requests.fetchJson(jsonUrl(`${layerUrl({ serviceUrl, layerId })}/query`, token, oneFeature));
  }

  /** Many services have no legend of their own. */
  private async serviceLegend(serviceUrl: string, layerId: number, token?: string): Promise<LegendEntry[]> {
    try {
      const { layers } = await this.requests.fetchJson<LegendAnswer>(jsonUrl(`${serviceUrl}/legend`, token));
      return layers?.find((layer) => layer.layerId === layerId)?.legend ?? [];
    } catch (error) {
      // A missing sign-in must reach the caller. Other failures count as no legend, and `legend`
      // then turns to the layer's renderer.
      if (error instanceof EsriAuthRequiredError) throw error;
      return [];
    }
  }
}
