import { addAccount } from '../../cloud/account/accounts';
import type { CloudStore } from '../../cloud/store/cloud-store';
import { COLLEAGUE_EMAIL, DEMO_EMAIL, DEMO_PASSWORD } from '../accounts';
import { addCollars } from './collars';
import { addCommands, addTemplates } from './commands';
import { addEquipment } from './equipment';
import { herd } from './herd';
import { addOffice } from './office';
import { historyDaysOf, type ProjectName } from './project-sizes';

const herds = { demo: herd, small: herd.slice(0, 6) };

function addPerson(store: CloudStore, email: string, firstName: string, lastName: string, organisation: string) {
  return addAccount(
    store,
    { email, name: `${firstName} ${lastName}`, firstName, lastName, organisation },
    DEMO_PASSWORD,
  );
}

/** Replaces what the cloud holds. The same day and hour always give the same project. */
export function loadProject(store: CloudStore, name: ProjectName, now = Date.now()): void {
  store.replaceContents(() => {
    const demo = addPerson(store, DEMO_EMAIL, 'Dana', 'Moser', 'Bohemian Forest Wildlife Research');
    addPerson(store, COLLEAGUE_EMAIL, 'Jonas', 'Brandl', 'Institute of Forest Ecology');
    if (name === 'empty') return;
    // Enough positions on the map and on the dashboard to read as tracks, and not so many that they make a blot.
    // So few need no clusters, which would cover the species icons.
    if (name === 'demo')
      demo.preferences = {
        ...demo.preferences,
        mapMostRecentAmount: 50,
        amount: 50,
        positionsClustering: false,
        timezoneType: 'default',
      };
    const scene = { store, now, demo, herd: herds[name], historyDays: historyDaysOf[name] };
    for (const step of [addCollars, addEquipment, addOffice, addCommands, addTemplates]) step(scene);
  });
}
