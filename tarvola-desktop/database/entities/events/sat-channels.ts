import { type PositionDto, SATELLITE_CHANNELS, type SatelliteChannelField } from '#common/records/events/position';

export type SatChannelFields = Pick<PositionDto, SatelliteChannelField>;

export const SAT_CHANNEL_KEYS = SATELLITE_CHANNELS.map(
  (channel) => [`ch${channel}SatId`, `ch${channel}SatCnr`] as const,
);

const SAT_CHANNEL_FIELDS = SAT_CHANNEL_KEYS.flat();
const NO_SAT_CHANNELS = SAT_CHANNEL_KEYS.map(() => ',').join(';');

export const hasSatChannels = (position: SatChannelFields) => SAT_CHANNEL_FIELDS.some((field) => position[field]);

/** Twelve entries "<satellite>,<ratio>" joined by ";". A missing value and 0 are both written as nothing. */
export function packSatChannels(position: SatChannelFields): string {
  if (!hasSatChannels(position)) return NO_SAT_CHANNELS;
  return SAT_CHANNEL_KEYS.map(([id, ratio]) => `${position[id] || ''},${position[ratio] || ''}`).join(';');
}

export function unpackSatChannels(text: string, position: SatChannelFields): void {
  text.split(';', SAT_CHANNEL_KEYS.length).forEach((entry, channel) => {
    entry.split(',', 2).forEach((value, part) => {
      if (value) {
        position[SAT_CHANNEL_KEYS[channel][part]] = Number(value);
      }
    });
  });
}
