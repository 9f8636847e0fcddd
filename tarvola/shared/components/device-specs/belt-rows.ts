/*
 * Translates a belt record into rows of header and text, in display order. Values are first
 * brought to text or to something falsy, and presentRows then drops the falsy ones.
 */
import type { BeltDto } from '#common/records/items/device-build';
import { presentRows, type SpecRow, withUnit } from './spec-row';

/**
 * With a length of 50 and bounds of 40 and 60 the text is "50 cm (40 - 60)"; without the length it
 * is "40 - 60 cm". If either bound is missing or 0, the length stands alone.
 */
function lengthText({ length, minimalLength, maximalLength }: BeltDto): string | undefined {
  if (!minimalLength || !maximalLength) {
    return withUnit(length, 'cm');
  }
  const range = `${minimalLength} - ${maximalLength}`;
  return length ? `${length} cm (${range})` : `${range} cm`;
}

export function beltRows(belt: BeltDto): SpecRow[] {
  const { punchingScrewSize, punchingSpace, cottonLayer = 0 } = belt;
  // The keys are the visible headers, and their order here is the order of the rows.
  return presentRows({
    Length: lengthText(belt),
    Shape: belt.shape,
    Color: belt.color,
    Width: withUnit(belt.width, 'mm'),
    Thickness: belt.thickness,
    Edge: belt.edge,
    'Cotton layer': cottonLayer > 0 && cottonLayer,
    'Painted label': belt.paintedLabel?.slice(0, 3),
    'Protective layer': belt.protective,
    'Reflective stripe': belt.reflectiveStripe,
    Punching: (punchingScrewSize || punchingSpace) && `${punchingScrewSize ?? ''} - ${punchingSpace ?? ''}`,
    'Label plate': belt.labelPlate,
    'Growing Belt Type': belt.growingBeltType,
    'Elastic Belt Type': belt.elasticBeltType,
  });
}
