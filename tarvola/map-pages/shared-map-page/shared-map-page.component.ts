/*
 * Shows fences with their list and asks the host for the matching positions instead of loading
 * them itself. The filter and the selected collars are combined into one request, which leaves
 * through loadPositionsEvent after a pause, and the answer comes back as an input. The filter
 * service is provided here, so this page filters apart from the rest of the application, whereas
 * the map service is injected from outside.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, distinctUntilChanged } from 'rxjs';
import type { UserPreferencesDto } from '#common/records/account/preferences';
import type { EventRequestDto } from '#common/records/events/event-request';
import { MobileService } from '#web/core/services/mobile.service';
import { BaseMapComponent } from '#web/map/base-map/base-map.component';
import { MapCoverDirective } from '#web/map/library/covers/map-cover.directive';
import type { MapPositionsList } from '#web/map/library/items/map-positions-list';
import { MapFilterService } from '#web/map/library/map-filter.service';
import { completeMapPreferences } from '#web/map/library/map-preferences';
import { MapService } from '#web/map/library/map.service';
import type { CollarChoice } from '#web/map/panels/collar-selection/collar-selection.component';
import { MapToolbarComponent } from '#web/map/panels/map-toolbar/map-toolbar.component';
import { LeftSidebarComponent } from '#web/shared/layout/left-sidebar/left-sidebar.component';
import { mapFilters } from '../map-filters';
import { FenceListComponent } from './fence-list/fence-list.component';

/**
 * In milliseconds, counted from the last change: changes at 0, 200 and 400 lead to one request at
 * 900. Equal requests are dropped before the wait and not after it, so a change that is undone
 * within the pause still sends the old request once more.
 */
const requestDelay = 500;

/** The fence service's fences on a map, with their sidebar, over the positions of the collars that they are for. */
@Component({
  selector: 'sm-shared-map-page',
  imports: [BaseMapComponent, FenceListComponent, LeftSidebarComponent, MapCoverDirective, MapToolbarComponent],
  providers: [MapFilterService],
  templateUrl: './shared-map-page.component.html',
  styleUrl: './shared-map-page.component.scss',
  host: { '[class.min-height]': 'hasMinHeight()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SharedMapPageComponent {
  readonly isLoading = input(false);
  readonly hasMinHeight = input(false, { transform: booleanAttribute });
  readonly isViewOnlyMode = input<boolean>();
  /** The collars that the fences are for. */
  readonly virtualFenceIds = input<readonly number[] | null>();
  readonly hideSettingsBtn = input(false, { transform: booleanAttribute });
  readonly mapPositions = input<readonly MapPositionsList[]>([]);
  readonly showOverrideWarning = input<boolean>();
  readonly userPreferences = input<UserPreferencesDto | null>();
  readonly pageName = input('map');
  readonly initialLastXRecordsValue = input(50);

  protected readonly mapService = inject(MapService);
  protected readonly mapFilter = inject(MapFilterService);
  protected readonly mobileService = inject(MobileService);

  protected readonly mapFilters = mapFilters;
  /** Off at first: the view belongs to the fences. */
  protected readonly autoFocus = signal(false);
  protected readonly preferences = computed(() => completeMapPreferences(this.userPreferences()));
  /**
   * The user can change the selection, but new fence ids from the host replace it. The copy makes
   * a mutable array out of the read-only input, and null or no ids give an empty one.
   */
  protected readonly selectedCollarIds = linkedSignal(() => [...(this.virtualFenceIds() ?? [])]);

  /**
   * The collar ids stand after the spread, so they win over any deviceIds in the filter's own
   * request. The first value counts as a change too, so a request goes out without any action by
   * the user.
   */
  private readonly request = computed<EventRequestDto>(() => ({
    ...this.mapFilter.request(),
    deviceIds: this.selectedCollarIds(),
  }));

  /** The host answers through `mapPositions`. */
  readonly loadPositionsEvent = outputFromObservable(
    toObservable(this.request).pipe(
      distinctUntilChanged((first, second) => JSON.stringify(first) === JSON.stringify(second)),
      debounceTime(requestDelay),
    ),
  );

  /**
   * Replaces the whole selection by the checked choices: with 4 checked and 7 unchecked it becomes
   * [4]. Setting it changes the request and so leads to a new load.
   */
  protected selectCollars(choices: CollarChoice[]): void {
    this.selectedCollarIds.set(choices.filter(({ checked }) => checked).map(({ id }) => id));
  }
}
