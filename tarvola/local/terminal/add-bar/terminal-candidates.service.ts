/*
 * Derives which collars and drop-offs may be put on a terminal, as suggestions to show and as a
 * set of ids that count as eligible. Both lists start from the provider's entities and are
 * filtered by the user's role. For collars the two parts hold the same ids, while for drop-offs
 * the eligible set can be larger than the suggestions.
 */
import { computed, inject, Injectable } from '@angular/core';
import { DesktopFrontendProviderService } from '#web/core/desktop/desktop-frontend-provider';
import { dropOffCarriers } from '../drop-off-carriers';
import { hasRole } from '../terminal-roles';
import { TerminalService } from '../terminal.service';

export interface Suggestion {
  id: number;
  text: string;
  /** What the typed text is looked for in. */
  terms: (string | number | undefined)[];
}

export interface Candidates {
  suggestions: Suggestion[];
  eligibleIds: ReadonlySet<number>;
}

/** The devices that the user may put on a terminal. */
@Injectable({ providedIn: 'root' })
export class TerminalCandidatesService {
  private readonly provider = inject(DesktopFrontendProviderService);
  private readonly terminals = inject(TerminalService);

  readonly collar = computed((): Candidates => {
    const suggestions = this.provider
      .collarEntities()
      .filter((collar) => hasRole('DATA_MANAGER', collar) && this.terminals.isSupportedCollar(collar))
      .map(({ id, name }) => {
        const animalName = this.provider.getAnimalNameByCollarId(id);
        // The name is searched but not displayed, so typing it can find a collar whose text shows
        // only id and animal, such as "1234 - Fox 7".
        return { id, text: animalName ? `${id} - ${animalName}` : String(id), terms: [id, name, animalName] };
      });
    return { suggestions, eligibleIds: new Set(suggestions.map(({ id }) => id)) };
  });

  /** A drop-off that the user only reaches through its collar can be typed, but is not suggested. */
  readonly dropOff = computed((): Candidates => {
    const dropOffs = this.provider.dropOffEntities();
    const carried = [...dropOffCarriers(this.provider.collarEntities())];
    // A drop-off qualifies through the role on itself or on the collar that carries it, and the
    // set merges an id that qualifies both ways.
    const eligibleIds = new Set([
      ...dropOffs.filter((dropOff) => hasRole('DEVICE_MANAGER', dropOff)).map(({ id }) => id),
      ...carried.filter(([, { collar }]) => hasRole('DEVICE_MANAGER', collar)).map(([id]) => id),
    ]);
    // Built from known drop-offs only, so an id found just on a collar has no suggestion here.
    const suggestions = dropOffs
      .filter(({ id }) => eligibleIds.has(id))
      .map(({ id, collarId }) => ({
        id,
        text: collarId ? `${id} (Collar ${collarId})` : String(id),
        terms: [id, collarId],
      }));
    return { suggestions, eligibleIds };
  });
}
