import * as fc from 'fast-check';
import { expect } from 'vitest';

/** Set by `npm run test:generated`. Without it every run tries the same few cases. */
const { TARVOLA_GENERATED_CASES: cases, TARVOLA_GENERATED_SEED: seed = '1' } = process.env;

const HANG_MILLISECONDS = 90_000;

/** What the engine and the databases say about a fault of ours, and no user can act on. */
const LEAK =
  /(Type|Range|Reference|Syntax|Sqlite)Error|Cannot (read|set|convert|destructure|use 'in')|is not (a function|iterable)|Invalid (time value|(typed )?array length|string length)|Maximum call stack|outside the bounds|" is out of range\.|argument must be|SQLITE_|SQLite3|constraint failed|datatype mismatch|syntax error|no such (column|table)|too many SQL/;

/** The options of a test that tries generated cases. */
export const generated = { timeout: cases ? 3_600_000 : 180_000 };

/** The parameters of `fc.assert`. */
export function caseParameters(usualCount: number) {
  return { numRuns: Number(cases ?? usualCount), seed: Number(seed) };
}

/** Whether a failure is a text, or an error of our own, that says something to the user. */
export function isClearError(failure: unknown): boolean {
  const text = failure instanceof Error ? `${failure.name}: ${failure.message}` : failure;
  return typeof text === 'string' && text !== '' && !LEAK.test(text) && !String(text).startsWith('AssertionError');
}

/**
 * Requires of every case a result or a clear error, in time. `attempt` returns for a result, throws the error, and may
 * hold expectations of its own. The run goes on after a fault, so that it shows all that it can find.
 */
export async function expectResultOrClearError<Input>(
  inputs: fc.Arbitrary<Input>,
  attempt: (input: Input) => unknown,
  usualCount = 200,
): Promise<void> {
  const counts = { results: 0, errors: 0 };
  const faults = new Map<string, string>();
  const property = fc.asyncProperty(inputs, async (input) => {
    try {
      await attempt(input);
      counts.results++;
    } catch (failure) {
      const origin = failure instanceof Error ? failure.stack?.split('\n', 3).join() : fc.stringify(failure);
      if (isClearError(failure)) counts.errors++;
      else faults.set(String(origin), fc.stringify(input).slice(0, 1500));
    }
  });
  await fc.assert(property, {
    ...caseParameters(usualCount),
    plugins: [fc.timeout(HANG_MILLISECONDS)],
    endOnFailure: true,
  });

  if (cases) process.stdout.write(`${expect.getState().currentTestName}: ${JSON.stringify(counts)}\n`);
  expect([...faults].map((fault) => fault.join('\n  for ')).join('\n'), `faults with seed ${seed}`).toBe('');
  expect(Math.min(counts.results, counts.errors), 'cases of the rarer outcome').toBeGreaterThan(0);
}
