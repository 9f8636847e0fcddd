/*
 * Builds the page's _desktop object from the shared channel schema. Channels of the invoke table
 * become functions that ask the shell and return a promise, and those of the on table take a
 * listener.
 */
import { keyChannel } from '#common/channel/define-schema';
import { tarvolaApi } from '#common/channel/schema';
import type { Handler } from '#desktop/platform/interfaces/channel';
import { connectToShell, publish } from '#desktop/platform/page/connect';

const shell = connectToShell();
const bridge: Record<string, Record<string, unknown>> = tarvolaApi.It.schema();

function fill(tables: Record<string, object>, member: (name: string) => Handler): void {
  for (const [key, table] of Object.entries(tables)) {
    // The schema must already hold an object for this key, or the assignment throws.
    for (const channel of Object.keys(table)) bridge[key][channel] = member(keyChannel(key, channel));
  }
}

fill(
  tarvolaApi.It.invoke(),
  (name) =>
    (...args) =>
      shell.invoke(name, ...args).catch((failure: Error) => {
        throw new Error(`Error invoking remote method '${name}': ${failure.message}`);
      }),
);
fill(tarvolaApi.It.on(), (name) => (listener: Handler) => shell.on(name, listener));

publish('_desktop', bridge);
