import { Worker } from 'node:worker_threads';

/** Runs a TypeScript file in a worker, for when the library itself runs from its sources. */
export function startSourceWorker(script: URL): Worker {
  const source = `import('tsx/esm/api').then((tsx) => { tsx.register(); return import(${JSON.stringify(script.href)}); })`;
  return new Worker(source, { eval: true, execArgv: [] });
}

/** The worker script lies beside the running code: as a bundle beside the main script, or here as source. */
export function startWorker(): Worker {
  const here = import.meta.url;
  return here.endsWith('.ts') ? startSourceWorker(new URL('thread.ts', here)) : new Worker(new URL('thread.js', here));
}
