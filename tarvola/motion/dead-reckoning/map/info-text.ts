/**
 * Composes the panel's HTML once, when the module loads: an opening sentence, then one bullet for
 * each hint with its key as the bold topic. Keys and hints go in unescaped, so they must be ready
 * HTML. The parts are joined by newlines, which show as line breaks only where the styling
 * preserves them.
 */
const icon = (name: string) => `<span class="material-icons-outlined">${name}</span>`;

/**
 * Object.entries keeps the order written here, as none of the keys looks like a whole number; such
 * a key would move to the front.
 */
const hints = {
  'Evaluation Mode':
    'Click <span class="info-btn-badge">Eval</span> on the toolbar to toggle evaluation mode (skipping every other position), or click any GPS marker on the map to skip/include individual positions. Red lines visualize the drift to skipped positions as an accuracy metric.',
  Landmarks: 'Alternatively, check visually if the path follows features (e.g. shaped like nearby roads).',
  'GPS Positions': `Toggle ${icon('location_on')} to hide them.`,
  'Dead Reckoning Path': `Toggle ${icon('route')} to hide it.`,
  'Speed Heatmap': `Toggle ${icon('speed')} to colorize the path by speed quantiles <span class="info-speed-spectrum"></span>.`,
  'Nearby Animals': `Click ${icon('pets')} to overlay other animals that overlap in time and space.`,
  Resolution: 'Default resolution captures a point every 6 m of movement or every 4 min when stationary.',
  'Time Selection': 'Use the timeline slider at the bottom of the page to filter the displayed path.',
  Trackplay: 'Click anywhere on the path to replay movement.',
};

/** The HTML of the toolbar's information panel. */
export const infoText = [
  'The estimated dead reckoning path runs between the blue GPS positions.',
  ...Object.entries(hints).map(([topic, hint]) => `• <b>${topic}:</b> ${hint}`),
].join('\n');
