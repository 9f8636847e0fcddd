import { Peer } from '../channel/peer';
import type { Messages } from '../interfaces/channel';
import { applicationHost, socketPath, socketProtocol } from '../origin';

/** A parameter of the function that the shell wraps around each injected script. */
declare const connectionSecret: string;

/** Opens an injected script's link to the shell. What is sent before the socket is open waits for it. */
export function connectToShell(): Messages {
  const peer = new Peer(reportError);
  const socket = new WebSocket(`ws://${applicationHost}${socketPath}`, [socketProtocol, connectionSecret]);
  const early: Uint8Array<ArrayBuffer>[] = [];
  const transmit = (bytes: Uint8Array) => {
    const copy = new Uint8Array(bytes);
    if (socket.readyState === socket.CONNECTING) early.push(copy);
    else if (socket.readyState === socket.OPEN) socket.send(copy);
  };

  socket.binaryType = 'arraybuffer';
  socket.onopen = () => early.splice(0).forEach((bytes) => socket.send(bytes));
  socket.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => peer.receive(new Uint8Array(data), transmit);
  socket.onclose = () => peer.disconnect();
  peer.connect(transmit);
  return peer;
}

/** Gives the page a global that it cannot replace. */
export function publish(name: string, value: object): void {
  Object.defineProperty(globalThis, name, { value, enumerable: true });
}
