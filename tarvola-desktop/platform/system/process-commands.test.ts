/*
 * Uses the running Node executable as the child program, so that nothing else needs to be
 * installed.
 */
import { expect, test } from 'vitest';
import { ProcessCommands } from './process-commands';

const commands = new ProcessCommands();

test('arguments reach the program untouched, and a failing exit is a result', async () => {
  // With -e, the first extra argument is argv[1]. A shell would have expanded "$(id)" and taken
  // "&" as an operator.
  const script = 'process.stdout.write(process.argv[1] + process.env.EXTRA); process.exitCode = 3';
  const result = await commands.run(process.execPath, ['-e', script, '$(id) & "x"'], { environment: { EXTRA: '!' } });
  expect(result).toEqual({ exitCode: 3, stdout: '$(id) & "x"!', stderr: '' });
});

test('a missing program and one that runs out of time fail', async () => {
  await expect(commands.run('no-such-program', [])).rejects.toThrow('ENOENT');
  await expect(
    commands.run(process.execPath, ['-e', 'setInterval(() => {}, 1000)'], { timeoutMs: 50 }),
  ).rejects.toThrow();
});
