/*
 * Picks the content by the fix's role: a compared fix can only be played, an anchor gets a badge,
 * and other fixes can be skipped or included again. The buttons do nothing themselves; the map
 * component reads their data attributes when a click reaches it.
 */
import { escapeHtml } from '#web/shared/format/escape-html';
import type { TimeWindow } from '../../time/time-span';
import type { DriftLine } from '../geometry/path-line';
import { metresBetween } from './map-look';

export interface FixPopupFacts {
  /** The fix belongs to a compared collar. */
  isCompared: boolean;
  /**
   * When absent, no fix counts as an anchor.
   */
  anchorTimes?: TimeWindow;
  skippedTimes: ReadonlySet<string>;
  evalLines: readonly DriftLine[];
}

/** The HTML that goes below a fix's usual popup. Its buttons carry `data-action` and `data-time`. */
export function fixPopupExtras(time: string, { isCompared, anchorTimes, skippedTimes, evalLines }: FixPopupFacts) {
  // The time is escaped because it lands inside a quoted attribute.
  const button = (action: 'play' | 'skip', text: string) =>
    `<button type="button" data-action="${action}" data-time="${escapeHtml(time)}">${text}</button>`;
  // Empty for the end anchor, so that the join below adds nothing for it.
  const play = time === anchorTimes?.end ? '' : button('play', '▶ Play');

  const extras = () => {
    if (isCompared) return [play];
    if (time === anchorTimes?.start || time === anchorTimes?.end) {
      return ['<span class="anchor-badge">Track Anchor (Cannot be skipped)</span>', play];
    }
    if (!skippedTimes.has(time)) return [play, button('skip', 'Skip for Evaluation')];
    // May find nothing: a skipped fix at a time that no path covers has no drift line, and the
    // popup then leaves the distance out.
    const drift = evalLines.find(({ skipped }) => skipped.acquisitionTime === time);
    const driftText = drift
      ? `<span><b>Drift: </b>${metresBetween(drift.skipped, drift.onPath).toFixed(2)}m</span>`
      : '';
    return [driftText, play, button('skip', 'Include Position')];
  };
  return `<div class="fix-actions">${extras().join('')}</div>`;
}
