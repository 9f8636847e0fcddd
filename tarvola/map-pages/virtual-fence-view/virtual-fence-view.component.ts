/*
 * Decides whether a command's fences can be shown as a map and feeds the host's rules into the
 * fence service. The service holds the state that the map and its list work on, so the rules
 * travel from the input through an effect into the service and not directly to the child.
 * Positions take the other way round: requests go up to the host, and the answers come down as
 * inputs.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { MatDividerModule } from '@angular/material/divider';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { EventRequestDto } from '#common/records/events/event-request';
import type { MapPositionsList } from '#web/map/library/items/map-positions-list';
import type { FenceRules } from '#web/map/virtual-fence/fence-rules';
import { VirtualFenceService } from '#web/map/virtual-fence/virtual-fence.service';
import { AlertComponent } from '#web/shared/components/alert/alert.component';
import { SharedMapPageComponent } from '../shared-map-page/shared-map-page.component';

/** The virtual fences of a remote command: a map, or the reason why there is none. */
@Component({
  selector: 'rc-virtual-fence-view',
  imports: [AlertComponent, MatDividerModule, SharedMapPageComponent],
  templateUrl: './virtual-fence-view.component.html',
  styleUrl: './virtual-fence-view.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VirtualFenceViewComponent {
  readonly readonly = input<boolean>();
  readonly selectedCollarIds = input<readonly number[] | null>();
  readonly defaultVirtualFenceConstructionRules = input<FenceRules | null>();
  readonly notAvailableForIds = input<readonly number[] | null>();
  readonly showOverrideWarning = input<boolean>();
  readonly hideConstructionRules = input(false);
  readonly isAdmin = input<boolean>();
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly isPositionsLoading = input(false);
  readonly userPreferences = input<UserPreferencesDto | null>();
  readonly lastXRecords = input<number>();
  readonly isFullScreen = input<boolean>();

  /** The host answers through `mapPositions` and `isPositionsLoading`. */
  readonly loadPositions = output<EventRequestDto>();

  protected readonly fences = inject(VirtualFenceService);

  /**
   * Compared by content, since a host may hand over a new array with the same rules. Without this,
   * such an array would run the effect below again and clear the polygons, along with any edits
   * made to them. Null and absent rules both become an empty list.
   */
  private readonly rules = computed(() => this.defaultVirtualFenceConstructionRules() ?? [], {
    equal: (first, second) => JSON.stringify(first) === JSON.stringify(second),
  });

  /**
   * An editable view is shown even without fences, so that the first one can be drawn. A read-only
   * one needs rules, polygons or a fence that is marked as empty.
   */
  protected readonly isShown = computed(
    () =>
      !this.readonly() ||
      this.rules().length > 0 ||
      this.fences.allPolygons().length > 0 ||
      this.fences.isEmptyVirtualFence(),
  );

  constructor() {
    // The flag sits in the service, where the fence list reads it as well. An absent input counts
    // as editable.
    effect(() => this.fences.readonly.set(this.readonly() ?? false));
    effect(() => {
      const rules = this.rules();
      // Without rules the service keeps what its other users have put into it.
      if (rules.length > 0) untracked(() => this.showRules(rules));
    });
  }

  /**
   * Called untracked, so that signals read by the service do not become triggers of the effect.
   * Otherwise a change to the polygons could bring the host's rules back over it.
   */
  private showRules(virtualFenceConstructionRules: FenceRules): void {
    // Cleared first, so that polygons of earlier rules do not stay beside the new ones.
    this.fences.clearAllPolygons();
    this.fences.updateAndShowPolygons(this.fences.dataAsPolygonStructure([{ virtualFenceConstructionRules }]));
  }
}
