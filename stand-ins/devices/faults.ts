import { type Commands, type Refusal, type Reply, type Request, toFrame } from '../driver/protocol';

const half = (bytes: Uint8Array) => bytes.subarray(0, bytes.length >> 1);

/** What becomes of the status byte and the data of a block download's packet. */
const packetFaults = {
  badAcknowledgement: () => [Uint8Array.of(1)],
  emptyPacket: (status: Uint8Array) => [status],
  shortPacket: (status: Uint8Array, data: Uint8Array) => [status, half(data)],
  splitPacket: (status: Uint8Array, data: Uint8Array) => [status, half(data), data.subarray(data.length >> 1)],
};

type PacketFault = keyof typeof packetFaults;

export interface Fault {
  /** A refusal, an answer that is cut off or never comes, or a spoilt packet of a motion download. */
  kind: Refusal | 'shortAnswer' | 'silence' | PacketFault;
  /** Default: the one that the kind concerns, else any but "identify". */
  command?: keyof Commands;
  /** So many such commands pass first. */
  after?: number;
  /** Default: 1. */
  times?: number;
}

const isPacketFault = (kind?: string): kind is PacketFault => Object.hasOwn(packetFaults, kind ?? '');

function concerns({ kind, command }: Fault, request: Request): boolean {
  if (command) return command === request.command;
  if (isPacketFault(kind)) return request.command === 'streamBlocks';
  return (request.command === 'identify') === (kind === 'handshake');
}

/** Counts the request against the faults, and answers the one that strikes. */
export function strikingFault(faults: Fault[], request: Request): Fault['kind'] | undefined {
  for (const fault of faults) {
    const { after = 0, times = 1 } = fault;
    if (times === 0 || !concerns(fault, request)) continue;
    if (after > 0) {
      fault.after = after - 1;
      continue;
    }
    fault.times = times - 1;
    return fault.kind;
  }
  return undefined;
}

/** The pieces in which a device sends its answer. `run` is called unless the fault is a refusal. */
export function answerPieces(request: Request, fault: Fault['kind'] | undefined, run: () => Reply): Uint8Array[] {
  if (fault === 'silence') return [];
  if (fault === 'shortAnswer') return [half(toFrame(run()))];
  const reply = fault && !isPacketFault(fault) ? { value: undefined, refusal: fault } : run();
  if (request.command !== 'streamBlocks') return [toFrame(reply)];

  const data = reply.value instanceof Uint8Array ? reply.value : new Uint8Array();
  const status = Uint8Array.of(reply.refusal ? 1 : 0);
  return isPacketFault(fault) ? packetFaults[fault](status, data) : [status, data];
}
