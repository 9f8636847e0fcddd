/*
 * Plants a jump of 0.06 along z at a restart and samples the recording with power cycles enabled.
 * Each cycle must get its own accelerometer offset, while the magnetometer's has to come out the
 * same in both.
 */
import { erased, type Run, type Signal } from '#stand-ins/motion/recording';
import { test } from 'vitest';
import { XYZCalc } from '../calc/xyz.calc';
import { DeadReckoningEndpoint } from '../dead-reckoning.endpoint';
import { expectClose, useMotionFiles } from '../testing/use-motion-files';
import { useWalk } from '../testing/use-walk';

const { walk, record, fixes } = await useWalk({ hours: 42 });
const writeRecording = useMotionFiles();

test('an offset that jumps at a restart is fitted for each power cycle', async () => {
  const [whole] = walk.recording('ACC').runs.filter((run): run is Run => 'signal' in run);
  // Each run gets half of the walk's sectors, with erased ones and a pause between them.
  const sectors = Math.floor(whole.sectors / 2);
  const jumped: Signal = (time, sample) => XYZCalc.add(whole.signal?.(time, sample) ?? [0, 0, 0], [0, 0, 0.06]);
  const { session } = await writeRecording({
    runs: [{ ...whole, sectors }, erased(3), { ...whole, sectors, start: undefined, pause: 20_000, signal: jumped }],
  });

  const config = { threads: 0, sample: { powerCycle: { enable: true } } };
  const { offsets } = await DeadReckoningEndpoint.sample(fixes, { ...record, accSession: session, config });
  // A fitted offset is what must be added to the readings, so it is inverted before it is compared
  // with the planted error.
  const planted = [walk.accOffset, XYZCalc.add(walk.accOffset, [0, 0, 0.06])];
  expectClose(
    offsets.flatMap(({ accOffset }) => XYZCalc.invert(accOffset)),
    planted.flat(),
    2,
  );
  for (const { magOffset } of offsets) expectClose(XYZCalc.invert(magOffset), walk.magOffset, 2);
});
