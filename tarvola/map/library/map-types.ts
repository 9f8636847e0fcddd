/** A type's index is its code in the preference `mapProvider`. */
export const mapTypes = ['satellite', 'terrain', 'roadmap', 'hybrid'] as const;

export type MapType = (typeof mapTypes)[number];
