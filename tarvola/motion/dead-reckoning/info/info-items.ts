/** The texts may hold bold markup. */
export interface InfoItem {
  /**
   * None of the titles below holds markup; the bold tags occur in list items only.
   */
  title: string;
  /**
   * One string for each paragraph. An entry needs this even when it has a list, because the
   * paragraphs lead into it.
   */
  paragraphs: string[];
  /**
   * Left out, not empty, where an entry has no list, so readers must allow for undefined. Where
   * there is a list, the paragraph before it ends in a colon.
   */
  listItems?: string[];
  /**
   * Text that has to follow the list. An entry without a list puts further text into its
   * paragraphs, as 'performance' does.
   */
  extraParagraphs?: string[];
}

/**
 * The ids are the keys of the texts and also what the info box keeps in session storage. After a
 * rename, a stored old id matches nothing and the box opens its first tab. No id may be 'none',
 * which the box stores for its folded state.
 */
export type InfoId = 'general' | 'calibration' | 'deployment' | 'experimental' | 'performance';

/**
 * The Record type makes the compiler demand an entry for every id, so a lookup by id cannot miss.
 * The order here does not decide which tab opens first; that is the first of the keys given to the
 * box.
 */
export const infoItems: Record<InfoId, InfoItem> = {
  general: {
    title: 'Dead Reckoning',
    paragraphs: [
      'Dead reckoning is the process of estimating a path between known positions. In wildlife tracking, this technique reconstructs the path between GPS fixes by relying on high-resolution collar sensors:',
    ],
    listItems: [
      '<b>Accelerometer data</b> is used to estimate movement speed.',
      '<b>Magnetometer data</b> is used to estimate heading.',
    ],
    extraParagraphs: [
      'Because path estimation accumulates error over time, the estimated path is corrected, resetting the error at known GPS positions. A higher GPS fix rate resets the error more frequently, leading to a more accurate path. When successful, it provides a fine-scale path and detailed insights into animal behavior.',
    ],
  },
  calibration: {
    title: 'Calibration',
    paragraphs: [
      'Calibration is the process of fine-tuning around 25 dead reckoning parameters for a specific session. These parameters vary depending on factors like the individual animal, species, gait, terrain, season, and sensor hardware. Optimizing them generates a more accurate estimated path.',
    ],
  },
  deployment: {
    title: 'Deployment',
    paragraphs: [
      'To calibrate, it is important that the data comes from a period where the collar was deployed on the animal. A car ride, for example, would throw the calibration off track. Assigning an animal with start and end date is recommended.',
    ],
  },
  experimental: {
    title: 'Limitations',
    paragraphs: [
      'Dead reckoning in Tarvola is an experimental feature tested on a limited set of data. Known sources of inaccuracies include:',
    ],
    listItems: [
      '<b>Short distances:</b> Calibration requires sufficient movement; animals with limited travel distance (e.g. in pastures) may not calibrate well.',
      "<b>Geomagnetic poles:</b> Proximity to the Earth's magnetic poles causes the magnetic field to point downwards, making it harder to determine heading.",
      '<b>Magnetic interference:</b> Nearby metallic objects or local electromagnetic fields can distort sensor readings.',
    ],
  },
  performance: {
    title: 'Performance',
    paragraphs: [
      'Calibration and refinement calculations can take a long time. The application may be less responsive during calibration.',
      'Early results can be viewed in the results tab. You can stop the process at any time and continue later.',
    ],
  },
};
