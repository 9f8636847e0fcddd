/**
 * Chooses the pixel sizes of the marker icons for a zoom level. Each table lists its thresholds
 * from the highest down, and the first one that the zoom reaches decides the size.
 */
export type IconSize = [width: number, height: number];

/** From the highest zoom down. */
type ZoomConfig = readonly { threshold: number; size: IconSize }[];

export interface MarkerIconSizes {
  speciesIcon: IconSize;
  mortality: IconSize;
  lightCondition_BRIGHT: IconSize;
  lightCondition_DARK: IconSize;
  lightCondition_TWILIGHT: IconSize;
}

/** From the icon's width at each threshold. */
function zoomConfig(widths: Record<number, number>, extraHeight: number): ZoomConfig {
  // Whole-number keys are enumerated in ascending order however they are written, so reversing
  // puts the highest first, as the search needs.
  return Object.entries(widths)
    .reverse()
    .map(([threshold, width]) => ({ threshold: Number(threshold), size: [width, width + extraHeight] }));
}

const speciesZoomConfig = zoomConfig({ 4: 25, 6: 35, 10: 45, 14: 55, 16: 65, 18: 70, 20: 75 }, 5);
const mortalityZoomConfig = zoomConfig({ 4: 20, 6: 25, 10: 35, 14: 45, 18: 55, 20: 60 }, 5);
const lightConditionZoomConfig = zoomConfig({ 6: 4, 8: 8, 10: 10, 12: 12, 16: 14, 20: 16 }, 0);

const twilightScale = 1.3;

function getIconSizeFromConfig(config: ZoomConfig, zoom: number | undefined): IconSize {
  if (zoom === undefined) return [35, 40];
  // Species at zoom 11 pass over 20 to 14 and take threshold 10, 45 by 50. Zoom 3 reaches none and
  // gets the last entry, 25 by 30.
  return (config.find(({ threshold }) => threshold <= zoom) ?? config[config.length - 1]).size;
}

export function iconSizesAt(zoom: number | undefined): MarkerIconSizes {
  const light = getIconSizeFromConfig(lightConditionZoomConfig, zoom);
  return {
    speciesIcon: getIconSizeFromConfig(speciesZoomConfig, zoom),
    mortality: getIconSizeFromConfig(mortalityZoomConfig, zoom),
    lightCondition_BRIGHT: light,
    lightCondition_DARK: light,
    lightCondition_TWILIGHT: [light[0] * twilightScale, light[1] * twilightScale],
  };
}
