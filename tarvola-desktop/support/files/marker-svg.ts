import { ErrorEnum } from '#common/error.enum';

// The outlines are those of the square and circle of Font Awesome 5 Free (CC BY 4.0).
const square = {
  icon: 'square',
  widthDigit: 4,
  boxWidth: 448,
  outer: '400 32H48C21.5 32 0 53.5 0 80v352c0 26.5 21.5 48 48 48h352c26.5 0 48-21.5 48-48V80c0-26.5-21.5-48-48-48',
  inner: 'm-6 400H54c-3.3 0-6-2.7-6-6V86c0-3.3 2.7-6 6-6h340c3.3 0 6 2.7 6 6v340c0 3.3-2.7 6-6 6',
};
const circle = {
  icon: 'circle',
  widthDigit: 6,
  boxWidth: 512,
  outer: '256 8C119 8 8 119 8 256s111 248 248 248 248-111 248-248S393 8 256 8',
  inner: 'm0 448c-110.5 0-200-89.5-200-200S145.5 56 256 56s200 89.5 200 200-89.5 200-200 200',
};

/** A map marker: 0 is a square, 1 a frame, 2 a disc and 3 a ring. The colour is hexadecimal digits without "#". */
export function markerSvg(shapeId: number, color: string): string {
  // Both come from a page and end up in markup and in a file name.
  if (!Number.isSafeInteger(shapeId) || typeof color !== 'string' || !/^[\da-f]+$/i.test(color)) {
    throw ErrorEnum.INVALID_INPUT;
  }
  const { icon, widthDigit, boxWidth, outer, inner } = shapeId > 1 ? circle : square;
  const prefix = shapeId === 0 || shapeId === 2 ? 'fas' : 'far';
  const outline = shapeId === 1 || shapeId === 3 ? outer + inner : outer;
  return (
    `<svg aria-hidden="true" width="20" height="20" focusable="false" data-prefix="${prefix}" data-icon="${icon}" ` +
    `class="svg-inline--fa fa-${icon} fa-w-1${widthDigit}" role="img" xmlns="http://www.w3.org/2000/svg" ` +
    `viewBox="0 0 ${boxWidth} 512"><path fill="#${color}" d="M${outline}z"></path></svg>`
  );
}
