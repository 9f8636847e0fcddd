/*
 * Ties each event type to the word in its request paths and to its key in uploads, and tells which
 * kind of device sends it. The event routes are generated from this table, so a new entry also
 * adds its four routes.
 */
import type { EventType } from '#common/records/enumerations/event';

export const eventKinds: { type: EventType; pathWord: string; uploadKey: string }[] = [
  { type: 'Activity', pathWord: 'act', uploadKey: 'activities' },
  { type: 'CollarLog', pathWord: 'clg', uploadKey: 'collarLogs' },
  { type: 'Mortality', pathWord: 'mor', uploadKey: 'mortalities' },
  { type: 'MortalityImplant', pathWord: 'mit', uploadKey: 'mortalityImplants' },
  { type: 'Position', pathWord: 'gps', uploadKey: 'gpsPositions' },
  { type: 'Proximity', pathWord: 'prx', uploadKey: 'proximities' },
  { type: 'Separation', pathWord: 'sep', uploadKey: 'separations' },
  { type: 'Trap', pathWord: 'trap', uploadKey: 'trapEvents' },
  { type: 'VaginalImplant', pathWord: 'vit', uploadKey: 'vaginalImplants' },
  { type: 'VirtualFence', pathWord: 'vfe', uploadKey: 'virtualFences' },
];

/**
 * Types other than Trap count as sent by collars, including any added later.
 */
export const senderOf = (type: EventType) => (type === 'Trap' ? 'trap' : 'collar');
