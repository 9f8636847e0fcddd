/*
 * Supplies the default processing settings twice: a user-facing set, and a full set built on a
 * deep clone of it, so that changing a nested window in one leaves the other alone.
 */
import { VedbaModeEnum } from '../foundation/enums';

const mode: { vedbaMode: VedbaModeEnum } = { vedbaMode: VedbaModeEnum.SPLIT };

export const UserProcessConfig = {
  ...mode,
  doInterpolateMag: false,
  /** Milliseconds. */
  movingTimeWindow: {
    attitude: 740,
    heading: 760,
    velocitor: 540,
    vedba: { normal: 1400, direction: 1200, magnitude: 480 },
  },
  rollCorrection: { doFlipUpside: false, doAdjust: false, minVedba: 0.04 },
};

export const ProcessConfig = {
  ...structuredClone(UserProcessConfig),
  /** Marks a sample outside the span of the positions. */
  maxPosition: 65_535,
};
