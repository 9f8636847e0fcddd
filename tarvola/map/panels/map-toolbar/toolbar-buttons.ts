/** Every button that a toolbar can have, by its icon, from top to bottom. The guided tour points at the ids. */
export const toolbarButtons = [
  { icon: 'info', label: 'Information', id: 'map-toolbar-info-btn' },
  { icon: 'eval', label: 'Skip every other position', id: 'map-toolbar-eval-btn' },
  { icon: 'location_on', label: 'Toggle GPS Positions', id: 'map-toolbar-gps-positions-btn' },
  { icon: 'route', label: 'Toggle Dead Reckoning Path', id: 'map-toolbar-dead-reckoning-path-btn' },
  { icon: 'speed', label: 'Toggle Speed Heatmap', id: 'map-toolbar-speed-heatmap-btn' },
  { icon: 'pets', label: 'Nearby Animals', id: 'map-toolbar-compare-btn' },
  { icon: 'filter_alt', label: 'Positions Filters', id: 'map-positions-filters' },
  { icon: 'layers', label: 'Manage Layers', id: 'map-layers-panel' },
  { icon: 'settings', label: 'Navigate to Settings', id: 'map-toolbar-settings-btn' },
  { icon: 'design_services', label: 'Measure Distance', id: 'map-toolbar-measure-distance-btn' },
  { icon: 'zoom_in', label: 'Zoom In', id: 'map-toolbar-zoom-in-btn' },
  { icon: 'zoom_out', label: 'Zoom Out', id: 'map-toolbar-zoom-out-btn' },
  { icon: 'fullscreen', label: 'Reset View', id: 'map-toolbar-reset-view-btn' },
  { icon: 'gps_fixed', label: 'Auto Focus', id: 'map-toolbar-focus-btn' },
] as const;

export type ToolbarButtonKind = (typeof toolbarButtons)[number]['icon'];

/** What a button does and shows. One without an action opens its panel. */
export interface ToolbarButtonState {
  action?: () => void;
  isHidden?: boolean;
  isActive?: boolean;
  disabled?: boolean;
  badge?: string | number | false;
}
