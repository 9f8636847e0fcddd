const PLAIN = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** The map key travels with its alphabet reversed, so the same step scrambles and unscrambles it. */
export function substituteMapKey(key: string): string {
  return key.replace(/[A-Za-z0-9]/g, (character) => PLAIN[PLAIN.length - 1 - PLAIN.indexOf(character)]);
}
