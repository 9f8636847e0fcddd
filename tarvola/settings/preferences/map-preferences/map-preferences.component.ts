/*
 * Supplies the lists from which the map settings are drawn, while the values live in the form that
 * the parent passes in. Entries refer to the form's controls by name. The filter editor of the
 * dashboard is imported as well, since the map form contains a filter group of the same shape.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatIconModule } from '@angular/material/icon';
import { MatSelectModule } from '@angular/material/select';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { DashboardPreferencesComponent } from '../dashboard-preferences/dashboard-preferences.component';
import type { PreferencesForms } from '../forms/preferences-forms';

/** How the maps start: layers, base map, the ends of a track, and the map page's filter. */
@Component({
  selector: 'quillmark-map-preferences',
  imports: [DashboardPreferencesComponent, MatIconModule, MatSelectModule, MatSlideToggleModule, ReactiveFormsModule],
  templateUrl: './map-preferences.component.html',
  styleUrl: './map-preferences.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MapPreferencesComponent {
  readonly mapPreferencesForm = input.required<PreferencesForms['mapPreferencesForm']>();

  /**
   * The names are those of the controls, not of the record: 'clustering' is saved as
   * positionsClustering and 'showArrows' as tracksArrows. Renaming a control in PreferencesForms
   * means renaming it here.
   */
  protected readonly switches = [
    { name: 'clustering', label: 'Positions Clustering' },
    { name: 'showTracks', label: 'Show Tracks' },
    { name: 'showMarkers', label: 'Show Markers' },
    { name: 'showScaleBar', label: 'Show Scale Bar' },
    { name: 'showArrows', label: 'Show Arrows on Tracks' },
    { name: 'mapSpeciesIconToggle', label: 'Show Specie Icon' },
    { name: 'mapLightConditionIconToggle', label: 'Show Light Conditions' },
  ];
  /** A provider's number is its place in this list. */
  protected readonly providers = [
    'Google Satellite View',
    'Google Terrain View',
    'Google Map View',
    'Google Hybrid View',
  ];
  /**
   * Each end of a track pairs an icon control with a colour control. The const assertion keeps
   * their names as literal types, so they can be used as typed keys of the form's controls.
   */
  protected readonly markers = [
    { title: 'Oldest Position', icon: 'oldestMarkerIcon', color: 'oldestMarkerColor' },
    { title: 'Newest Position', icon: 'newestMarkerIcon', color: 'newestMarkerColor' },
  ] as const;

  /** White would vanish on the page. */
  protected visible(color: string): string {
    // Changes just the colour returned for display: '#FFFFFF' gives '#dfdbdb', while the form's
    // value stays white. Case is ignored because a hex colour may be written either way.
    return color.toLowerCase() === '#ffffff' ? '#dfdbdb' : color;
  }
}
