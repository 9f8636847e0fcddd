import { Random } from '../demo/random';
import { type Box, countriesWithin, latitudeAt, longitudeAt, type Point, project } from './world';

export interface TileStyle {
  sea: string;
  land: string;
  /** The colour of made-up woods and hills, which give the eye a hold between the borders. */
  patch: string;
  border: string;
  graticule: string;
  /** Without a colour, the lines of the graticule carry no numbers. */
  label?: string;
  hasContours?: boolean;
}

export const tileStyles = new Map<string, TileStyle>([
  ['satellite', { sea: '#12304d', land: '#a9b185', patch: '#557a4c', border: '#a9b185', graticule: '#ffffff22' }],
  [
    'hybrid',
    { sea: '#12304d', land: '#8f9d70', patch: '#466a41', border: '#f2e08a', graticule: '#ffffff66', label: '#fff' },
  ],
  [
    'roadmap',
    { sea: '#aad3e8', land: '#f3f1ea', patch: '#c8e3bf', border: '#9c8fa8', graticule: '#d9b86a', label: '#6b6457' },
  ],
  [
    'terrain',
    {
      sea: '#b7d0de',
      land: '#dde5c4',
      patch: '#b9a97e',
      border: '#7d7468',
      graticule: '#7d746855',
      label: '#5c5648',
      hasContours: true,
    },
  ],
]);

const SIZE = 256;
/** Degrees between the lines of the graticule. */
const steps = [0.0001, 0.0002, 0.0005, 0.001, 0.002, 0.005, 0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1, 2, 5, 10, 20, 30];

class Tile {
  private readonly scale: number;

  constructor(
    private readonly style: TileStyle,
    private readonly zoom: number,
    private readonly x: number,
    private readonly y: number,
  ) {
    this.scale = 2 ** zoom;
  }

  draw(): string {
    const { sea, land, border } = this.style;
    const countries = countriesWithin(this.box(0.05))
      .map((ring) => this.path(ring))
      .join('');
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" font-family="sans-serif" font-size="10">
<defs><path id="countries" d="${countries}"/><clipPath id="land"><use href="#countries"/></clipPath></defs>
<rect width="${SIZE}" height="${SIZE}" fill="${sea}"/><use href="#countries" fill="${land}"/>
<g clip-path="url(#land)">${countries && [-1, 0, 1, 2].map((finer) => this.patches(this.zoom + finer)).join('')}</g>
<use href="#countries" fill="none" stroke="${border}"/>${this.graticule()}</svg>`;
  }

  /** The tile with a margin, in tiles, around it. */
  private box(margin: number): Box {
    const { x, y, scale } = this;
    return {
      left: (x - margin) / scale,
      top: (y - margin) / scale,
      right: (x + 1 + margin) / scale,
      bottom: (y + 1 + margin) / scale,
    };
  }

  private pixel([x, y]: Point): Point {
    return [
      Math.round((x * this.scale - this.x) * SIZE * 10) / 10,
      Math.round((y * this.scale - this.y) * SIZE * 10) / 10,
    ];
  }

  private path(ring: Point[]): string {
    return `M${ring.map((point) => this.pixel(point).join()).join(' ')}z`;
  }

  /** One patch for each tile of a zoom level, so that the same ones are found again on neighbours and after zooming. */
  private patches(level: number): string {
    const { patch, hasContours } = this.style;
    const cells = 2 ** level;
    const { left, top, right, bottom } = this.box(0);
    const rings: Point[][] = [];
    for (let column = Math.floor(left * cells) - 1; column <= right * cells + 1; column++) {
      for (let row = Math.floor(top * cells) - 1; row <= bottom * cells + 1; row++) {
        const random = new Random(
          Math.imul(column, 73_856_093) ^ Math.imul(row, 19_349_663) ^ Math.imul(level, 83_492_791),
        );
        const [x, y, size] = [column + random.next(), row + random.next(), random.between(0.15, 0.5)];
        const waves = [2, 3, 5, 8].map((count) => ({ count, phase: random.between(0, 2 * Math.PI) }));
        rings.push(
          Array.from({ length: 48 }, (_, index): Point => {
            const angle = (index / 48) * 2 * Math.PI;
            const radius =
              size * waves.reduce((sum, { count, phase }) => sum + (0.45 * Math.sin(count * angle + phase)) / count, 1);
            return [(x + radius * Math.cos(angle)) / cells, (y + radius * Math.sin(angle)) / cells];
          }),
        );
      }
    }
    const outline = hasContours ? ` stroke="${patch}" stroke-width=".6"` : '';
    return `<path d="${rings.map((ring) => this.path(ring)).join('')}" fill="${patch}" fill-opacity=".25"${outline}/>`;
  }

  private graticule(): string {
    const { graticule, label } = this.style;
    const step = steps.find((degrees) => degrees >= 250 / this.scale) ?? 60;
    const { left, top, right, bottom } = this.box(0.5);
    const multiples = (from: number, to: number) =>
      Array.from({ length: Math.floor(to / step) - Math.ceil(from / step) + 1 }, (_, index) =>
        Number(((Math.ceil(from / step) + index) * step).toFixed(4)),
      );
    const longitudes = multiples(longitudeAt(left), longitudeAt(right));
    const latitudes = multiples(latitudeAt(bottom), latitudeAt(top));
    const lines = [
      ...longitudes.map((longitude) => `M${this.pixel(project(longitude, 0))[0]} 0v${SIZE}`),
      ...latitudes.map((latitude) => `M0 ${this.pixel(project(0, latitude))[1]}h${SIZE}`),
    ];
    const isNumbered = (degrees: number) => Math.round(degrees / step) % 2 === 0;
    const numbers = longitudes.filter(isNumbered).flatMap((longitude) =>
      latitudes.filter(isNumbered).map((latitude) => {
        const [x, y] = this.pixel(project(longitude, latitude));
        return `<text x="${x + 3}" y="${y - 3}" fill="${label}">${latitude}°, ${longitude}°</text>`;
      }),
    );
    return `<path d="${lines.join('')}" stroke="${graticule}" stroke-width=".7"/>${label ? numbers.join('') : ''}`;
  }
}

export function drawTile(style: TileStyle, zoom: number, x: number, y: number): string {
  return new Tile(style, zoom, x, y).draw();
}
