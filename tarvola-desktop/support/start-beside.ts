import { Worker, type WorkerOptions } from 'node:worker_threads';

/** Runs a TypeScript file in a worker, for when the caller itself runs from its sources. */
export function startSourceWorker(script: URL, options?: WorkerOptions): Worker {
  const source = `import('tsx/esm/api').then((tsx) => { tsx.register(); return import(${JSON.stringify(script.href)}); })`;
  return new Worker(source, { ...options, eval: true, execArgv: [] });
}

/** The named script lies beside the running code: as a bundle beside the main script, or as source beside the caller. */
export function startBeside(caller: string, name: string, options?: WorkerOptions): Worker {
  return caller.endsWith('.ts')
    ? startSourceWorker(new URL(`${name}.ts`, caller), options)
    : new Worker(new URL(`${name}.js`, caller), options);
}
