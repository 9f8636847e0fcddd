/*
 * Finds the sessions that can be shown beside the selected one and holds which of them are chosen.
 * Sessions with results that overlap in time become candidates with a colour, their fetched fixes
 * are joined to them, and the chosen sessions and the options on offer are derived from the
 * result. Callers write to selectedKeys and mapBounds, and the computed signals follow. The class
 * injects a service and starts an effect, so it has to be created in an injection context.
 */
import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import type * as L from 'leaflet';
import { noop } from 'rxjs';
import type { FixDto } from '#common/records/events/position';
import type { DrSessionDto } from '#common/records/motion/dead-reckoning';
import { nearestLongitude } from '#web/map/library/items/date-line';
import type { CompareOption } from '#web/map/panels/nearby-animals/nearby-animals.component';
import { type TimeWindow, utcDay } from '../../time/time-span';
import { DeadReckoningSessionService, sessionKey } from '../dead-reckoning-session.service';
import { fixesWithin } from '../fixes';
import { toLatLng } from '../map/map-look';

const compareColors = ['#8e24aa', '#d81b60', '#00897b', '#3949ab', '#6d4c41', '#546e7a'];
/**
 * The side of a square, not an area: Leaflet's toBounds puts each edge half of it, 20 km, from the
 * centre.
 */
const nearbySquareMetres = 40_000;

/** A session with its fixes and its colour on the map. */
export interface ShownSession {
  session: DrSessionDto;
  color: string;
  fixes: readonly FixDto[];
}

function collarAndAnimal({ collarId, deployment }: DrSessionDto): string {
  return deployment?.animalName ? `${collarId} (${deployment.animalName})` : String(collarId);
}

export function formatCollarLabel(session: DrSessionDto): string {
  return `Collar ${collarAndAnimal(session)}`;
}

/** The fixes on that copy of the world where the other one lies: a track can go on beyond the date line. */
function onSameCopy(fixes: readonly FixDto[], other: FixDto | undefined): readonly FixDto[] {
  const longitude = fixes.at(0)?.longitude ?? 0;
  // The first fix decides for the whole track, so its shape is kept. Seen from a fix at 179.9995,
  // a track starting at -179.9995 belongs at 180.0005, and each of its fixes moves by 360.
  const distance = nearestLongitude(longitude, other?.longitude ?? longitude) - longitude;
  return distance ? fixes.map((fix) => ({ ...fix, longitude: fix.longitude + distance })) : fixes;
}

/** The other sessions with results from the same time, and which of them are shown beside the selected one. */
export class Comparison {
  private readonly sessionService = inject(DeadReckoningSessionService);
  /**
   * Fixes by session key. An arriving answer replaces the map with a copy, because a signal does
   * not notice a change inside the same object.
   */
  private readonly candidatePositionsMap = signal<ReadonlyMap<string, FixDto[]>>(new Map());

  /**
   * May hold keys that match no candidate; chosen leaves those out.
   */
  readonly selectedKeys = signal<readonly string[]>([]);
  readonly mapBounds = signal<L.LatLngBounds | undefined>(undefined);

  /**
   * Sessions that merely touch in time count as overlapping. The colour goes by the place in this
   * list, not by the order of choosing, and the seventh candidate gets the first colour again.
   */
  private readonly timeOverlappingCandidates = computed(() => {
    const own = this.session();
    return this.sessions()
      .filter((other) => sessionKey(other) !== sessionKey(own) && other.calibrations.some(({ dataCount }) => dataCount))
      .filter(({ startDate, endDate }) => startDate <= own.endDate && endDate >= own.startDate)
      .map((session, index) => ({
        key: sessionKey(session),
        session,
        color: compareColors[index % compareColors.length],
      }));
  });

  private readonly candidates = computed(() => {
    const [ownFix] = this.sessionService.selectedPositions();
    return this.timeOverlappingCandidates().map((candidate) => ({
      ...candidate,
      fixes: onSameCopy(this.candidatePositionsMap().get(candidate.key) ?? [], ownFix),
    }));
  });

  /** In the order of choosing. */
  readonly chosen = computed((): ShownSession[] =>
    this.selectedKeys().flatMap((key) => this.candidates().filter((candidate) => candidate.key === key)),
  );

  /**
   * A chosen session stays on offer when it leaves the map's view, so that it can still be
   * deselected.
   */
  readonly options = computed((): CompareOption[] =>
    this.candidates()
      .filter(({ key, fixes }) => this.selectedKeys().includes(key) || this.isNearby(fixesWithin(fixes, this.window())))
      .map(({ key, color, session }) => ({
        key,
        color,
        label: collarAndAnimal(session),
        tooltip: `${formatCollarLabel(session)} · ${utcDay(session.startDate)} – ${utcDay(session.endDate)}`,
      })),
  );

  constructor(
    private readonly session: Signal<DrSessionDto>,
    private readonly sessions: Signal<readonly DrSessionDto[]>,
    private readonly window: Signal<TimeWindow>,
  ) {
    effect(() => {
      // fetchFixes reads the map of known fixes. Tracked, each arriving answer would run this
      // effect again.
      for (const candidate of this.timeOverlappingCandidates()) untracked(() => this.fetchFixes(candidate));
    });
  }

  private fetchFixes({ key, session }: { key: string; session: DrSessionDto }): void {
    // Known fixes are not fetched again. A failed request leaves no entry, so it is tried anew
    // when the list of candidates next changes.
    if (this.candidatePositionsMap().has(key)) return;
    this.sessionService.fetchPositions(session).subscribe({
      next: (fixes) => this.candidatePositionsMap.update((known) => new Map(known).set(key, fixes)),
      error: noop,
    });
  }

  private isNearby(fixes: readonly FixDto[]): boolean {
    const view = this.mapBounds();
    if (fixes.length < 2) return false;
    // As long as the map has given no valid bounds, any session with two fixes in the window
    // counts as nearby.
    if (!view?.isValid()) return true;
    // The view grows by half its size on each side, and by at least 20 km beyond its corners, so
    // that a close zoom does not hide neighbours just outside it.
    const area = view
      .pad(0.5)
      .extend(view.getSouthWest().toBounds(nearbySquareMetres))
      .extend(view.getNorthEast().toBounds(nearbySquareMetres));
    return fixes.some((fix) => area.contains(toLatLng(fix)));
  }
}
