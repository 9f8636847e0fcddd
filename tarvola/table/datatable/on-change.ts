import { computed, effect, untracked } from '@angular/core';

/** Runs the reaction for every value but the first. */
export function onChange<Value>(source: () => Value, react: () => void): void {
  const value = computed(source);
  let isFirst = true;
  effect(() => {
    value();
    if (!isFirst) untracked(react);
    isFirst = false;
  });
}
