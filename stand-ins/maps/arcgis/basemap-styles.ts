import { FOREST } from '../../demo/project/herd';
import { countriesWithin, latitudeAt, longitudeAt } from '../world';

export const basemapColors = new Map([
  ['streets', { water: '#b3d9f2', land: '#f3ead3', line: '#e0a458' }],
  ['navigation', { water: '#c4e1f5', land: '#f7f7f4', line: '#9aa5b1' }],
  ['topographic', { water: '#bfe0ee', land: '#dcebc8', line: '#b08d63' }],
  ['imagery', { water: '#0d2740', land: '#39502e', line: '#74895f' }],
  ['terrain', { water: '#c9dde6', land: '#ddd5c7', line: '#a39883' }],
]);

export function land(): object {
  const rings = countriesWithin({ left: 0, top: 0, right: 1, bottom: 1 });
  const coordinates = rings.map((ring) => [[...ring, ring[0]].map(([x, y]) => [longitudeAt(x), latitudeAt(y)])]);
  return { type: 'MultiPolygon', coordinates };
}

/** A grid around the demo's forest, where the outlines of the countries are too coarse to show anything. */
function grid(): object {
  const { longitude, latitude } = FOREST;
  const steps = Array.from({ length: 41 }, (_, index) => index / 20 - 1);
  const coordinates = steps.flatMap((step) => [
    [-1, 1].map((end) => [longitude + step, latitude + end]),
    [-1, 1].map((end) => [longitude + end, latitude + step]),
  ]);
  return { type: 'MultiLineString', coordinates };
}

export function basemapStyle(colors: { water: string; land: string; line: string }, landUrl: string): object {
  return {
    version: 8,
    sources: { land: { type: 'geojson', data: landUrl }, grid: { type: 'geojson', data: grid() } },
    layers: [
      { id: 'water', type: 'background', paint: { 'background-color': colors.water } },
      { id: 'land', type: 'fill', source: 'land', paint: { 'fill-color': colors.land } },
      { id: 'borders', type: 'line', source: 'land', paint: { 'line-color': colors.line, 'line-width': 2 } },
      { id: 'grid', type: 'line', source: 'grid', minzoom: 7, paint: { 'line-color': colors.line } },
    ],
  };
}
