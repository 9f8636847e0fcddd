const namedColors = new Map([
  ['primary', 'var(--color-primary)'],
  ['accent', 'var(--color-accent)'],
  ['warn', 'var(--color-warn)'],
  ['warning', 'var(--color-amber)'],
  ['icon-warning', 'var(--color-amber)'],
]);

/** The CSS colour of a colour name in a configuration. Any other text is taken as a CSS colour itself. */
export function iconColor(name = 'primary'): string {
  return namedColors.get(name) ?? name;
}
