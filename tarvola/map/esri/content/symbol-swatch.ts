/** Red, green, blue and alpha, each from 0 to 255. */
type EsriColor = number[] | null;

export interface EsriSymbol {
  type?: string;
  style?: string;
  color?: EsriColor;
  outline?: { width?: number; color?: EsriColor };
  width?: number;
  height?: number;
  /** In points. */
  size?: number;
  imageData?: string;
  contentType?: string;
}

/**
 * Side of the square picture in pixels; the legend also reports it as the size of drawn swatches.
 */
export const swatchSize = 20;
const center = swatchSize / 2;
/** Leaves a pixel on each side for the outline. */
const mostRadius = center - 1;
/**
 * CSS counts 96 pixels to the inch and a point is 1/72 inch, so 6 points make 8 pixels.
 */
const pixelsPerPoint = 96 / 72;
const transparent = 'rgba(0,0,0,0)';

export function esriColorToCss(color: EsriColor | undefined): string | undefined {
  if (!color || color.length < 3) return undefined;
  // CSS wants alpha from 0 to 1: [255, 0, 0, 51] becomes rgba(255,0,0,0.2), and a colour without
  // alpha is opaque.
  const [red, green, blue, alpha = 255] = color;
  return `rgba(${red},${green},${blue},${alpha / 255})`;
}

/** A PNG picture of the symbol, in Base64. */
export function drawSymbolSwatch(symbol: EsriSymbol): string | undefined {
  const canvas = Object.assign(document.createElement('canvas'), { width: swatchSize, height: swatchSize });
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  paintSymbol(context, symbol);
  // Callers expect bare Base64, so the data URL's prefix is cut off.
  return canvas.toDataURL('image/png').replace('data:image/png;base64,', '');
}

function paintSymbol(context: CanvasRenderingContext2D, symbol: EsriSymbol): void {
  const color = esriColorToCss(symbol.color);
  // A line is drawn across the middle, from x = 1 to x = 19, and has neither fill nor outline.
  if (symbol.type === 'esriSLS') {
    context.moveTo(center - mostRadius, center);
    context.lineTo(center + mostRadius, center);
    stroke(context, Math.min(symbol.width ?? 2, 2 * mostRadius), color ?? 'black');
    return;
  }

  const isArea = symbol.type === 'esriSFS';
  // The default of 8 points gives a radius of about 5.3 pixels; 14 points would give 9.3 and is
  // held at 9. An area ignores the size and fills the swatch. Below, a negative radius is raised
  // to 0 because arc throws on one.
  const radius = isArea ? mostRadius : Math.min(((symbol.size ?? 8) * pixelsPerPoint) / 2, mostRadius);
  if (isArea || symbol.style === 'esriSMSSquare')
    context.rect(center - radius, center - radius, 2 * radius, 2 * radius);
  else context.arc(center, center, Math.max(radius, 0), 0, 2 * Math.PI);
  // An area without a colour stays hollow, while a marker without one is black so that it can be
  // seen.
  context.fillStyle = color ?? (isArea ? transparent : 'black');
  context.fill();
  // Stroked after the fill, so that the fill does not cover the inner half of the outline.
  if (symbol.outline?.width) stroke(context, symbol.outline.width, esriColorToCss(symbol.outline.color) ?? transparent);
}

function stroke(context: CanvasRenderingContext2D, width: number, color: string): void {
  context.lineWidth = width;
  context.strokeStyle = color;
  context.stroke();
}
