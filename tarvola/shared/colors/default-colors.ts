// prettier-ignore
export const defaultColors: readonly string[] = [
  '#ffffff', '#000105', '#3e6158', '#3f7a89', '#96c582',
  '#b7d5c4', '#bcd6e7', '#7c90c1', '#9d8594', '#dad0d8',
  '#4b4fce', '#4e0a77', '#a367b5', '#ee3e6d', '#d63d62',
  '#c6a670', '#f46600', '#cf0500', '#efabbd', '#8e0622',
  '#f0b89a', '#f0ca68', '#62382f', '#c97545', '#c1800b',
];

/**
 * `Math.random` stays below 1, so with 25 colours the index runs from 0 to 24. Repeated calls can
 * return the same colour.
 */
export function randomDefaultColor(): string {
  return defaultColors[Math.floor(Math.random() * defaultColors.length)];
}
