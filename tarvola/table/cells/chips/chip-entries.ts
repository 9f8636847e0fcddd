/*
 * Builds the chips and suggestions that the chip cells pass to the shared chips cell, and joins
 * chip labels into one text.
 */
import type { ChipsCellItem, ChipsCellOption } from './chips-cell/chips-cell.component';

export function chipOf<Data>(id: unknown, text: string | undefined, data: Data): ChipsCellItem<Data> {
  return { id, label: text, tooltip: text, data };
}

/**
 * A key of 4 becomes '4', and a missing label becomes an empty text.
 */
export function optionOf<Data>(key: string | number, label: string | undefined, data: Data): ChipsCellOption<Data> {
  return { value: String(key), label: label ?? '', data };
}

export function joinedLabels(chips: readonly ChipsCellItem<unknown>[]): string {
  return chips.map(({ label }) => label).join(', ');
}
