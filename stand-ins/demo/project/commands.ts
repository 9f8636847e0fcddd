/*
 * Fills the store with a command history and with schedule templates. A table lists for each
 * command its collar, its age in hours, its state and its content; addCommands then derives the
 * times, send attempts and response that fit the state. Both the table and the loop read collars
 * from the store, so the collars must have been added before.
 */
import { randomUUID } from 'node:crypto';
import type { CommandState } from '#common/records/enumerations/command';
import type { CustomerCommandDto } from '#common/records/schedules/command';
import type { ScheduleDto } from '#common/records/schedules/schedule';
import { roadTo } from '../../cloud/commands/remote-abilities';
import { parameterEntries, type ParameterValues } from '../devices';
import {
  calvingSchedule,
  cameraSchedule,
  dailyRule,
  daytimeBeacon,
  fixesEvery,
  hours,
  userSchedule,
} from '../schedules';
import { HOUR, iso, MINUTE } from '../time';
import type { Scene } from './scene';

/**
 * Whatever is given here replaces the derived value in the final record.
 */
type Content = Partial<CustomerCommandDto>;

const setting = (values: ParameterValues): Content => ({ parameterDataList: parameterEntries(values, true) });
const scheduling = (...schedules: ScheduleDto[]): Content => ({ schedules });

/**
 * Listed from the oldest to the newest, and since addCommands takes ids in this order, a later
 * command also gets the later id. Entries may name collars that the project lacks.
 */
function history({ store, now }: Scene): [collarId: number, hoursAgo: number, CommandState, Content][] {
  // The fence command repeats the rules that the collar itself carries, so the two agree. Without
  // that collar the rules are undefined, and its commands are skipped anyway.
  const { virtualFenceConstructionRules } = store.item('collar', 41001)?.record ?? {};
  const year = new Date(now).getUTCFullYear();
  // Last year's season, so that this schedule lies in the past whatever the present day.
  const lastSummer = dailyRule([hours(0, 24, 30)], `${year - 1}-05-10`, `${year - 1}-06-30`);
  return [
    [41001, 10_000, 'ACKNOWLEDGED', scheduling(userSchedule('GPS', lastSummer))],
    [41001, 2100, 'ACKNOWLEDGED', { ...scheduling(calvingSchedule(year), daytimeBeacon()), originCode: 'COLLAR' }],
    [41001, 900, 'ACKNOWLEDGED', { ...setting({ '11:1': 1 }), virtualFenceConstructionRules }],
    [41002, 700, 'ACKNOWLEDGED', setting({ '1:6': 4, '2:4': 1 })],
    [41009, 500, 'FAILED_EXPIRED', scheduling(fixesEvery(30))],
    [41011, 400, 'ACKNOWLEDGED', scheduling(fixesEvery(60))],
    [41016, 300, 'ACKNOWLEDGED', setting({ '6:10': 21_600_000 })],
    [41002, 200, 'FAILED_ON_DEVICE', { ...setting({ '4:2': 15 }), deviceResponses: ['CRC_ERROR'] }],
    [41018, 150, 'FAILED_SENDING_TO_DEVICE', setting({ '12:4': 4 })],
    [41001, 96, 'CANCELED', scheduling(fixesEvery(15))],
    [41011, 60, 'CANCELED', { deviceCommand: { deviceCommandType: 'DROP_OFF_RELEASE_LONG', data: '61004' } }],
    [41001, 30, 'ACKNOWLEDGED', setting({ '6:10': 43_200_000, '7:1': 6 })],
    [41007, 9, 'SENT_TO_DEVICE', setting({ '7:1': 8 })],
    [41002, 5, 'SENT_TO_DEVICE', scheduling(fixesEvery(240))],
    [41012, 2, 'SENT_TO_SERVER', scheduling(fixesEvery(30), daytimeBeacon())],
    [41001, 1, 'CREATED', setting({ '4:2': 12 })],
  ];
}

export function addCommands(scene: Scene): void {
  const { store, now, demo } = scene;
  for (const [idDevice, hoursAgo, commandState, content] of history(scene)) {
    const collar = store.item('collar', idDevice)?.record;
    // The small project ends at 41006, so commands for 41009 or 41011 drop out there. Checking
    // before nextId means they use up no id.
    if (!collar) continue;
    const created = now - hoursAgo * HOUR;
    const sent = iso(created + 4 * MINUTE);
    // Defined by exclusion: the failed states count as sent, and so would a state added later
    // unless it is listed here.
    const wasSent = !['CREATED', 'SENT_TO_SERVER', 'CANCELED'].includes(commandState);
    // A failure on the device is an answer too. Answers are dated three hours after creation, so
    // an answered command must be older than that; the youngest in the table is 30 hours old.
    const wasAnswered = ['ACKNOWLEDGED', 'FAILED_ON_DEVICE'].includes(commandState);
    // The content is spread last on purpose: it puts CRC_ERROR in place of OK for the command that
    // failed on the device, and COLLAR in place of the road worked out by roadTo.
    const record: CustomerCommandDto = {
      idCommand: store.nextId(),
      idDevice,
      deviceClassWithOwnIdPool: 'COLLAR',
      commandState,
      originCode: roadTo(collar),
      insertTs: iso(created),
      creator: demo.user.email,
      createdBy: demo.user.id,
      remoteSendAttempts: wasSent ? 1 : 0,
      ...(wasSent && { sendToDeviceTime: sent, remoteLastSendAttempt: sent }),
      ...(wasAnswered && { receivedResponseTime: iso(created + 3 * HOUR), deviceResponses: ['OK'] }),
      ...content,
    };
    store.state.commands.push({ record });
  }
}

export function addTemplates({ store, now, demo }: Scene): void {
  const year = new Date(now).getUTCFullYear();
  // Templates of the makers belong to no account of the project, hence the id -1, and are visible
  // to customers. Those in own belong to the demo account alone.
  const makers = { userAccountId: -1, visibleForCustomers: true, templateFromQuillmark: true };
  const own = { userAccountId: demo.user.id, visibleForCustomers: false, templateFromQuillmark: false };
  // Intervals are in minutes: 360 gives 1440 / 360 = 4 fixes a day, and 720 gives two reports. The
  // night hunters' rule goes from 30 minutes at night to 240 between 6 and 18 o'clock.
  const templates: [string, ScheduleDto, typeof own][] = [
    ['Hourly fixes', fixesEvery(60), makers],
    ['Battery saver: four fixes a day', fixesEvery(360), makers],
    ['Daytime beacon', daytimeBeacon(), makers],
    ['Calving season', calvingSchedule(year), own],
    ['Night hunters', userSchedule('GPS', dailyRule([hours(0, 6, 30), hours(6, 18, 240), hours(18, 24, 30)])), own],
    ['Report twice a day', fixesEvery(720, 'COMMUNICATION'), own],
    ['Morning video, midday photos', cameraSchedule(year), own],
  ];
  for (const [templateName, schedule, owner] of templates) {
    store.state.templates.push({ id: randomUUID(), templateName, schedule, ...owner });
  }
}
