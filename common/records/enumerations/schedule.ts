/*
 * Names the texts for the kinds of schedule and for what a camera rule records and what triggers
 * it.
 */
import type { ValueOf } from './value-of';

/**
 * HIGH_ACTIVITY_GPS and DUVRIN_GPS are kinds of their own, which a comparison with GPS does not
 * cover.
 */
export const ScheduleType = {
  GPS: 'GPS',
  VHF: 'VHF',
  COMMUNICATION: 'COMMUNICATION',
  PROXIMITY: 'PROXIMITY',
  EXTERNAL_SENSOR_RECEIVER: 'EXTERNAL_SENSOR_RECEIVER',
  VIRTUAL_FENCE: 'VIRTUAL_FENCE',
  CAMERA: 'CAMERA',
  HIGH_ACTIVITY_GPS: 'HIGH_ACTIVITY_GPS',
  DUVRIN_GPS: 'DUVRIN_GPS',
} as const;
export type ScheduleType = ValueOf<typeof ScheduleType>;

export const CameraScheduleRuleType = {
  Picture: 'PICTURE',
  Video: 'VIDEO',
} as const;
export type CameraScheduleRuleType = ValueOf<typeof CameraScheduleRuleType>;

/** "PROXIMITY_PRELIMANARY" is how the cloud and the devices spell it. */
export const CameraScheduleRuleMainTrigger = {
  Gps: 'GPS',
  Timer: 'TIMER',
  Vit: 'VIT',
  ProximityPrelimanary: 'PROXIMITY_PRELIMANARY',
  HighActivity: 'HIGH_ACTIVITY',
} as const;
/**
 * Only 'GPS' is a ScheduleType as well; the proximity and high-activity texts differ between the
 * two.
 */
export type CameraScheduleRuleMainTrigger = ValueOf<typeof CameraScheduleRuleMainTrigger>;
