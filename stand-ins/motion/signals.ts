import type { Signal } from './recording';

const wave = (time: number, periodInSeconds: number) => Math.sin((2 * Math.PI * time) / (periodInSeconds * 1000));

/** Gravity on a slowly nodding collar, with bouts of walking. */
export const grazingAcceleration: Signal = (time) => {
  const pitch = 0.35 * wave(time, 190);
  const roll = 0.15 * wave(time, 71);
  const stride = 0.25 * Math.max(0, wave(time, 1500)) * wave(time, 0.7);
  return [Math.sin(pitch) + 0.5 * stride, Math.sin(roll) * Math.cos(pitch), Math.cos(roll) * Math.cos(pitch) + stride];
};

/** A mid-latitude field seen by an animal that wanders through all headings. */
export const wanderingField: Signal = (time) => {
  const heading = Math.PI * wave(time, 2400) + 0.4 * wave(time, 130);
  return [0.2 * Math.cos(heading), -0.2 * Math.sin(heading), -0.44];
};
