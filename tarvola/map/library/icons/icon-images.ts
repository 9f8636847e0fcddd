import { clamp } from '#common/clamp';
import type { PositionDto } from '#common/records/events/position';

export const lightConditionIconPaths = {
  BRIGHT: './assets/img/sunny.svg',
  DARK: './assets/img/night.svg',
  TWILIGHT: './assets/img/dawn.svg',
};

export type ShownLightCondition = keyof typeof lightConditionIconPaths;

export const shownLightConditions: readonly ShownLightCondition[] = ['BRIGHT', 'DARK', 'TWILIGHT'];

/** The position's light condition, if it is one that has an icon. */
export function shownLightCondition({ lightCondition }: PositionDto): ShownLightCondition | undefined {
  return lightCondition === 'BRIGHT' || lightCondition === 'DARK' || lightCondition === 'TWILIGHT'
    ? lightCondition
    : undefined;
}

/** Pin, skull, eye sockets, nose, bones. */
export const MORTALITY_MARKER_SVG = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512">
<path fill="{color}" d="M256 4C148 4 62 90 62 198c0 126 194 310 194 310s194-184 194-310C450 90 364 4 256 4z"/>
<path fill="{skullFillColor}" d="M256 56c-58 0-102 40-102 92 0 30 16 54 42 70v34h120v-34c26-16 42-40 42-70 0-52-44-92-102-92z"/>
<path fill="{color}" d="M188 156a27 27 0 1 0 54 0 27 27 0 1 0-54 0zm82 0a27 27 0 1 0 54 0 27 27 0 1 0-54 0z"/>
<path fill="{skullFillColor}" d="M256 180l14 32h-28z"/>
<path fill="{skullFillColor}" d="M172 262l180 70a14 14 0 0 1-10 26l-180-70a14 14 0 0 1 10-26zm178 26l-180 70a14 14 0 0 1-10-26l180-70a14 14 0 0 1 10 26z"/>
</svg>`;

const speciesDarkening = 0.3;

function channelsOf(color: string): number[] {
  const digits = color.replace('#', '');
  return [0, 2, 4].map((start) => Number.parseInt(digits.slice(start, start + 2), 16) || 0);
}

export function darkenColor(color: string | undefined, factor: number): string {
  const darken = (channel: number) => clamp(Math.floor(channel * (1 - factor)), 0, 255);
  const pairs = channelsOf(color ?? '').map((channel) => darken(channel).toString(16).padStart(2, '0'));
  return `#${pairs.join('')}`;
}

function svgAddress(markup: string): string {
  return `data:image/svg+xml,${encodeURIComponent(markup)}`;
}

/** The pin in the item's colour, with a skull that stands out from it. */
export function mortalityIconAddress(color: string): string {
  const [red, green, blue] = channelsOf(color);
  // Whole numbers, so that a mid grey is not pushed over the limit by rounding.
  const isLight = 2126 * red + 7152 * green + 722 * blue > 128 * 10_000;
  const markup = MORTALITY_MARKER_SVG.replaceAll('{color}', color);
  return svgAddress(markup.replaceAll('{skullFillColor}', isLight ? 'black' : 'white'));
}

/** The species' picture in a darker shade of the item's colour. */
export function speciesIconAddress(svg: string, color: string | undefined): string {
  const picture = new DOMParser().parseFromString(svg, 'image/svg+xml');
  const fill = darkenColor(color, speciesDarkening);
  for (const path of picture.querySelectorAll('path')) path.setAttribute('fill', fill);
  return svgAddress(new XMLSerializer().serializeToString(picture));
}
