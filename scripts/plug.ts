// Plugs simulated devices into the running application, or pulls them out:  tsx scripts/plug.ts plug|unplug [device…]
import { postAction } from '#stand-ins/control/steer';
import { roster } from '#stand-ins/devices/roster';
import { findDeviceAddress } from './launch/device-address';
import { runCommand } from './launch/run-command';

/**
 * An empty array vanishes in `flatMap`, so devices without a `product` cannot be chosen.
 */
const withSocket = Object.entries(roster).flatMap(([name, { product }]) => (product ? name : []));
const choices = `The devices are: ${withSocket.join(', ')}.`;

await runCommand(async () => {
  const [action, ...named] = process.argv.slice(2);
  // Names are checked before the application is looked for, so a mistyped one is reported even
  // when nothing runs.
  const unknown = named.find((name) => !withSocket.includes(name));
  if (unknown) throw new Error(`There is no device "${unknown}". ${choices}`);
  const address = await findDeviceAddress();
  if (!address) throw new Error('The application is not running with simulated devices. Run "npm start" first.');

  const isPlugging = action === 'plug';
  // Without names, plugging takes just the collar, while unplugging goes through the whole list.
  const whenNoneIsNamed = isPlugging ? ['collar'] : withSocket;
  const devices = named.length > 0 ? named : whenNoneIsNamed;
  // One after another: the first failure ends the command, and devices already handled stay as
  // they are.
  for (const device of devices) await postAction(address, action, device);
  if (isPlugging) console.log(`Plugged in: ${devices.join(', ')}. "npm run unplug" pulls the cables.\n${choices}`);
});
