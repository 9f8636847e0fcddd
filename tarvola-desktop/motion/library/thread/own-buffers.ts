/** The memory behind the lists that can be handed to another thread, each block once. Shared memory stays put. */
export function ownBuffers(lists: ArrayBufferView[]): ArrayBuffer[] {
  return [...new Set(lists.map(({ buffer }) => buffer))].filter((buffer) => buffer instanceof ArrayBuffer);
}
