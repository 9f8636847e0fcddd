/*
 * Derives the legend of a layer from its ArcGIS renderer. The symbols are collected from the
 * renderer's classes, and each becomes an entry with either the picture it brings along or a
 * swatch drawn here.
 */
import type { LegendEntry } from '../../shared/external-map-layers';
import { drawSymbolSwatch, type EsriSymbol, swatchSize } from './symbol-swatch';

interface LabelledSymbol {
  label?: string;
  symbol?: EsriSymbol;
}

export interface EsriRenderer extends LabelledSymbol {
  uniqueValueInfos?: LabelledSymbol[];
  classBreakInfos?: LabelledSymbol[];
}

export function rendererLegendEntries(renderer: EsriRenderer | undefined): LegendEntry[] {
  if (!renderer) return [];
  const items = [...(renderer.uniqueValueInfos ?? []), ...(renderer.classBreakInfos ?? [])];
  // A renderer without classes is itself a labelled symbol and gives the single entry. Items
  // without a symbol are left out, and an empty label becomes undefined.
  return (items.length > 0 ? items : [renderer]).flatMap(({ label, symbol }) =>
    symbol ? legendEntryFromSymbol(label || undefined, symbol) : [],
  );
}

function legendEntryFromSymbol(label: string | undefined, symbol: EsriSymbol): LegendEntry {
  const usual = { contentType: 'image/png', width: swatchSize, height: swatchSize };
  if (symbol.imageData) {
    const { imageData, contentType = usual.contentType, width = usual.width, height = usual.height } = symbol;
    return { label, imageData, contentType, width, height };
  }
  const imageData = drawSymbolSwatch(symbol);
  // Without a drawing the entry keeps its label and has no picture fields.
  return imageData === undefined ? { label } : { label, imageData, ...usual };
}
