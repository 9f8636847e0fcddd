import { Platform } from '#desktop/platform/platform';

/** Runs a system tool and yields its output. A tool that ends with an error fails with what it said. */
export async function runTool(program: string, ...args: string[]): Promise<string> {
  const { exitCode, stdout, stderr } = await Platform.commands.run(program, args);
  if (exitCode !== 0) throw stderr.trim() || stdout.trim() || `${program} ended with code ${exitCode}`;
  return stdout;
}
