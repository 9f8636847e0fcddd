/**
 * A terminal that has been closed, or a pipe whose reader has ended, takes no more lines. By default each such line counts
 * as an error that nobody has caught. Nothing depends on these lines, so the work goes on without them.
 */
export function outliveOutput(): void {
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => undefined);
}
