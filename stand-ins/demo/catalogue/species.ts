/*
 * Supplies the animal species of the demo catalogue, each with its names, an id and an inline
 * icon, and a lookup from English name to id.
 */
import type { AnimalSpeciesDto } from '#common/records/items/animal';

/**
 * Path data for a 24 by 24 view box, shared between species of similar outline.
 */
const silhouettes = {
  deer: 'M3 11h11l2-3-2-3V2h1v2.5L17 7l2-2.5V2h1v3l-1.5 3L22 10v1.5h-3.5L17 15v7h-1.5l-1-6h-7L6 18v4H4.5v-5L4 13H2z',
  dog: 'M1 15l3-5h11l2-2V5l2 2 1 1 3 2-1 1.5h-3L17 15v6h-2l-.5-5H9l-2 2v3H5v-8l-3 3z',
  cat: 'M2 8l3 2h11V4l2 2h2l2-2v6l-3 2-1 3v6h-2l-1-5H9l-2 2v3H5v-9l-3-2z',
  boar: 'M2 11q3-5 9-5 4 0 6 2l1-2 1 3 4 4v2h-5l-1 1v4h-2l-1-3H8l-1 3H5v-4q-2-1-3-5z',
  bear: 'M2 12q1-6 8-6h5l2 1 1-1 1 2 4 3-1 2h-4l-1 2v5h-3v-4H8l-1 4H3z',
};

/**
 * The last field must be a key of silhouettes, which the compiler checks.
 */
const rows: [english: string, latin: string, german: string, keyof typeof silhouettes][] = [
  ['Red deer', 'Cervus elaphus', 'Rothirsch', 'deer'],
  ['Roe deer', 'Capreolus capreolus', 'Reh', 'deer'],
  ['Moose', 'Alces alces', 'Elch', 'deer'],
  ['Reindeer', 'Rangifer tarandus', 'Rentier', 'deer'],
  ['Grey wolf', 'Canis lupus', 'Wolf', 'dog'],
  ['Red fox', 'Vulpes vulpes', 'Rotfuchs', 'dog'],
  ['Eurasian lynx', 'Lynx lynx', 'Luchs', 'cat'],
  ['European wildcat', 'Felis silvestris', 'Wildkatze', 'cat'],
  ['Wild boar', 'Sus scrofa', 'Wildschwein', 'boar'],
  ['Brown bear', 'Ursus arctos', 'Braunbär', 'bear'],
  ['European bison', 'Bison bonasus', 'Wisent', 'bear'],
];

/**
 * The id ends in the row's position plus 10, so the eleven rows get 10 to 20. Append new species
 * at the end, since inserting one would shift the ids after it.
 */
export const species: AnimalSpeciesDto[] = rows.map(([english, latin, german, shape], index) => ({
  id: `6867a1c0e2bff60af5d6e0${String(index + 10)}`,
  english,
  latin,
  german,
  isDeprecated: false,
  icon: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" width="24" height="24"><path d="${silhouettes[shape]}"/></svg>`,
}));

/**
 * The match is exact, including case; an unknown name gives undefined.
 */
export const speciesId = (english: string) => species.find((entry) => entry.english === english)?.id;
