/*
 * Keeps the ArcGIS choices as one JSON text in local storage. What is read back is checked piece
 * by piece: a broken layer is dropped alone, an unknown provider counts as absent, and text that
 * does not parse gives an empty list. Neither method throws, so callers need no handling of their
 * own.
 */
import { memberOf } from '#web/shared/objects/member-of';
import type { BasemapProvider } from '../../shared/external-map-layers';

export interface StoredFeatureLayer {
  serviceUrl: string;
  layerId: number;
  label: string;
  checked: boolean;
  /** True: loads without a token. False: needs one. Absent: not known yet. */
  public?: boolean;
  copyrightText?: string;
  transparency?: number;
}

export interface StoredEsriLayerState {
  provider?: BasemapProvider;
  baseTileKey?: string;
  featureLayers: StoredFeatureLayer[];
}

/** Without the user's name: all users of one browser profile share it. */
const storageKey = 'esri-map-layers';

const requiredFields = { serviceUrl: 'string', layerId: 'number', label: 'string', checked: 'boolean' };
const optionalFields = { public: 'boolean', copyrightText: 'string', transparency: 'number' };

/**
 * An optional field may be missing but not of another type. A `layerId` of '1' fails, because
 * numbers are not converted.
 */
function isValidStoredLayer(record: unknown): record is StoredFeatureLayer {
  const typeOf = (field: string) => typeof memberOf(record, field);
  return (
    Object.entries(requiredFields).every(([field, type]) => typeOf(field) === type) &&
    Object.entries(optionalFields).every(([field, type]) => [type, 'undefined'].includes(typeOf(field)))
  );
}

export class EsriLayerStorage {
  static read(): StoredEsriLayerState {
    try {
      // With nothing stored, the empty object takes the normal path. A stored `null` throws when
      // it is taken apart and ends in the catch.
      const { provider, baseTileKey, featureLayers }: Record<string, unknown> = JSON.parse(
        localStorage.getItem(storageKey) ?? '{}',
      );
      return {
        provider: provider === 'tarvola' || provider === 'esri' ? provider : undefined,
        baseTileKey: typeof baseTileKey === 'string' ? baseTileKey : undefined,
        featureLayers: Array.isArray(featureLayers) ? featureLayers.filter(isValidStoredLayer) : [],
      };
    } catch {
      return { featureLayers: [] };
    }
  }

  static write(state: StoredEsriLayerState): void {
    try {
      // Undefined fields drop out of the JSON and so read back as absent.
      localStorage.setItem(storageKey, JSON.stringify(state));
    } catch {
      // With a full store the choices still hold until the page closes.
    }
  }
}
