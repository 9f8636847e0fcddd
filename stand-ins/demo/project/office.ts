/*
 * Furnishes a demo project with what its user has set up beside the devices: groups, notification
 * rules, a colleague's request, filters, an API key and a Movebank link. Control enters at
 * addOffice, which passes the scene to the group and notification steps and then writes the rest
 * itself. Groups and rules look up their devices in the store, so the animals, collars and traps
 * have to be stored first. Ids that a smaller project lacks are left out there, and a group
 * without any member left is not stored.
 */
import { randomUUID } from 'node:crypto';
import { type GroupTarget, ItemHelpGeneric } from '#common/channel/item-help-generic';
import { NOTIFICATION_SWITCHES, type NotificationAddressDto } from '#common/records/account/notification';
import type { ShareRole } from '#common/records/enumerations/item';
import { COLLEAGUE_EMAIL, DEMO_EMAIL } from '../accounts';
import { speciesId } from '../catalogue/species';
import { DAY, iso } from '../time';
import { type Scene, sharesFor } from './scene';

/**
 * The kind decides whether the members are animal, collar or trap ids, and one id may stand in
 * several groups, as 41001 does in 211 and 212. The last element is the colleague's role; without
 * it the group is shared with the demo user alone, as owner.
 */
const groups: [GroupTarget, id: number, name: string, description: string, members: number[], colleague?: ShareRole][] =
  [
    ['animalGroup', 201, 'Rachel herd', 'Red deer that winter below the Rachel', [101, 103, 107, 108]],
    ['animalGroup', 202, 'Large carnivores', 'Wolves and lynx', [102, 111, 112, 113, 114]],
    ['animalGroup', 203, 'Roe deer study', 'Survival and habitat use', [115, 116, 117]],
    ['collarGroup', 211, 'Winter captures', 'Fitted during last winter', [41001, 41002, 41003, 41007, 41011, 41013]],
    ['collarGroup', 212, 'Camera collars', 'Shared with the film project', [41001, 41008], 'READER'],
    ['collarGroup', 213, 'In stock', 'Ready for the next capture', [41004, 41025, 41026]],
    ['trapGroup', 221, 'Active traps', 'Checked every morning', [51001, 51002, 51003]],
  ];

function addGroups({ store }: Scene): void {
  for (const [kind, id, name, description, members, colleague] of groups) {
    const memberKind = ItemHelpGeneric.toMember(kind);
    // Drops the ids that the store does not hold. With 41001 as the only collar, group 211 keeps
    // [41001], while group 213 ends up empty and is skipped.
    const membersIds = members.filter((member) => memberKind && store.item(memberKind, member));
    if (membersIds.length > 0)
      store.addItem(kind, { id, name, description, membersIds }, sharesFor(['OWNER', colleague]));
  }
}

function addNotifications({ store, demo }: Scene): void {
  const switches = Object.fromEntries(NOTIFICATION_SWITCHES.map((name) => [name, true]));
  const recipients: [NotificationAddressDto, number[]][] = [
    [{ addressId: 301, type: 'EMAIL', value: DEMO_EMAIL }, [41001, 41002, 41011, 41016, 51001, 51002]],
    [{ addressId: 302, type: 'SMS', value: '+4915123456789' }, [41001, 41016, 51001]],
    [{ addressId: 303, type: 'EMAIL', value: 'rangers@example.org' }, [41011, 41012, 41018]],
  ];
  for (const [address, deviceIds] of recipients) {
    demo.addresses.push(address);
    // The field is called collarId but takes trap ids such as 51001 as well, hence the second
    // lookup. The address above is added even if none of its devices exist.
    for (const collarId of deviceIds.filter((id) => store.item('collar', id) ?? store.item('trap', id))) {
      store.state.notificationRules.push({
        ...switches,
        id: store.nextId(),
        collarId,
        notificationAddressId: address.addressId,
        notificationAddressType: address.type,
        notificationAddressValue: address.value,
      });
    }
  }
}

/** What the demo user has arranged around the devices. */
export function addOffice(scene: Scene): void {
  const { store, demo, now } = scene;
  addGroups(scene);
  addNotifications(scene);
  // Without collar 41002 the optional chain skips the push, so a smaller project gets no request.
  store
    .item('collar', 41002)
    ?.requests.push({ deviceId: 41002, email: COLLEAGUE_EMAIL, requestedRole: 'DATA_MANAGER' });

  const own = { defaultFilter: false, showOnDashboard: true };
  demo.filters.push(
    { ...own, id: store.nextId(), filterPage: 'COLLARS', name: 'Iridium', filter: { 'Com Type': ['IRIDIUM'] } },
    {
      ...own,
      id: store.nextId(),
      filterPage: 'ANIMALS',
      name: 'Red deer',
      filter: { Species: [speciesId('Red deer')] },
    },
  );
  // Counted from the scene's now, so the key has 250 days left however late the demo is started.
  // Its id differs from one run to the next.
  demo.apiKeys.push({
    id: randomUUID(),
    label: 'Home-range scripts',
    keySuffix: '7f3a',
    expiresAt: iso(now + 250 * DAY),
  });
  demo.movebank = {
    movebankUsername: 'dmoser',
    deviceList: [41001, 41003].map((idDevice) => ({
      idDevice,
      forwardData: true,
      creationTimestamp: iso(now - 90 * DAY),
    })),
  };
}
