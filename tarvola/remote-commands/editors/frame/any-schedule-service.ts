import type { CameraScheduleService } from '../../schedules/services/camera-schedule.service';
import type { ScheduleService } from '../../schedules/services/schedule.service';

export type AnyScheduleService = ScheduleService | CameraScheduleService;
