/*
 * Gives an operation an `ask` function that reaches the device of its call, whichever link lies
 * between. The target's `commType` chooses the link, and the work runs inside `use` of the port
 * that serves it. Over a stick, commands carry the id of the device behind it; on a cable or the
 * computer's own adapter they go to the port directly. On the radio, a lost collar is waited for
 * and the command repeated.
 */
import { matches } from './discovery';
import { DriverFailure } from './failure';
import type { Ask, Port } from './port';
import type { Call, Runtime } from './runtime';

const RADIO_POLL = 50;

type Work<Value> = (ask: Ask) => Promise<Value>;

const hasReason = (error: unknown, reason: DriverFailure['reason']) =>
  error instanceof DriverFailure && error.reason === reason;

async function overBluetoothStick<Value>({ discovery }: Runtime, { target }: Call, work: Work<Value>): Promise<Value> {
  const [stick] = await discovery.sticks('Bluetooth_Stick');
  return stick.use(() => work(stick.asker(target.deviceID)));
}

/** A collar sleeps while its magnet is on. Answers the id of the one that woke up. */
async function awaitMagnet(runtime: Runtime, call: Call, stick: Port, wanted?: number): Promise<number> {
  const report = (status: string, deviceID = wanted) => call.notify('ConnectionState', { deviceID, status });
  // The setting is in seconds: 30 gives 30,000 ms. The time is checked only between rounds, so a
  // command under way may run past the end.
  const end = Date.now() + 1000 * runtime.amount('RF_CONNECT_TIMEOUT', 30);
  report('MagnetRequired');
  while (Date.now() < end) {
    await call.checkpoint(RADIO_POLL);
    // Without a wanted id every device matches, and the first one listed is taken.
    const awake = (await stick.asker()('listInRange')).find((device) => matches({ deviceID: wanted }, device));
    if (!awake) continue;
    try {
      // Being listed is not enough; the collar must also answer. If it is absent or fails the
      // handshake, the polling goes on, while other errors end the wait.
      await stick.asker(awake.deviceID)('identify');
      report('Connected', awake.deviceID);
      return awake.deviceID;
    } catch (error) {
      if (!hasReason(error, 'handshake') && !hasReason(error, 'absent')) throw error;
      report('MagnetReapply');
    }
  }
  throw new DriverFailure('noAnswer');
}

/** When the link breaks, the work goes on where it was as soon as the collar is back. */
async function overRadio<Value>(runtime: Runtime, call: Call, work: Work<Value>): Promise<Value> {
  const [stick] = await runtime.discovery.sticks('RF_Remote_Stick');
  return stick.use(async () => {
    const deviceID = await awaitMagnet(runtime, call, stick, call.target.deviceID);
    // Only the command that met the absence is repeated, so a download that breaks at record 480
    // asks for that part again and not for those before it. Each absence starts a new wait with
    // its full time, and a wait that runs out ends the work with `noAnswer`.
    return work(async (command, ...args) => {
      for (;;) {
        try {
          return await stick.asker(deviceID)(command, ...args);
        } catch (error) {
          if (!hasReason(error, 'absent')) throw error;
          // Waits for the collar that woke first, even if the target named none, so that the work
          // cannot continue on another one.
          await awaitMagnet(runtime, call, stick, deviceID);
        }
      }
    });
  });
}

async function connect<Value>(runtime: Runtime, call: Call, work: Work<Value>): Promise<Value> {
  const { discovery } = runtime;
  const { target } = call;
  if (target.commType === 'BLE') return overBluetoothStick(runtime, call, work);
  if (target.commType === 'UHF') return overRadio(runtime, call, work);
  // A target without a `commType` ends up here too and is looked for on the cables.
  const port = await (target.commType === 'nBLE' ? discovery.onOwnAdapter(target) : discovery.cabled(target));
  return port.use(() => work(port.asker()));
}

/** An operation that talks to the device of its call, over whichever link. It can be cancelled before each command. */
export function deviceOperation<Arguments extends unknown[]>(
  runtime: Runtime,
  work: (session: Call & { ask: Ask }, ...args: Arguments) => Promise<unknown>,
) {
  return runtime.operation((call, ...args: Arguments) =>
    connect(runtime, call, (send) => {
      const ask: Ask = async (command, ...values) => {
        await call.checkpoint();
        return send(command, ...values);
      };
      return work({ ...call, ask }, ...args);
    }),
  );
}
