import { Packr } from 'msgpackr';
import { ErrorEnum } from '#common/error.enum';
import { findEventFault } from '#common/event-fault';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { ImportPortion } from '#common/records/events/import-portion';

const IDLE_MILLISECONDS = 120_000;

const packr = new Packr();

interface ArrivingImport {
  collarIds: Set<number>;
  /** Packed, because millions of records would fill the heap. */
  packed: Buffer[];
  /** Why nothing of it can be stored. */
  fault?: string;
  idle?: NodeJS.Timeout;
}

export interface WholeImport {
  collarIds: number[];
  portions: Iterable<AnyEventDto[]>;
}

/** The imports that are still on their way from a page. One that its page has left is given up, with nothing stored. */
export class ArrivingImports {
  private readonly arriving = new Map<string, ArrivingImport>();

  /** Answers the whole import with its last portion. Only then does a fault count, so the page may send ahead. */
  add(events: AnyEventDto[], { importId, index, moreFollows }: ImportPortion): WholeImport | undefined {
    const arrived: ArrivingImport = this.arriving.get(importId) ?? { collarIds: new Set(), packed: [] };
    const { collarIds, packed, idle } = arrived;
    clearTimeout(idle);
    this.arriving.delete(importId);
    arrived.fault ??= packed.length === index ? faultIn(events) : 'the import was interrupted';
    for (const { idDevice } of events) collarIds.add(idDevice);
    packed.push(packr.pack(events));
    if (moreFollows) {
      const giveUp = () => this.arriving.delete(importId);
      this.arriving.set(importId, { ...arrived, idle: setTimeout(giveUp, IDLE_MILLISECONDS).unref() });
      return undefined;
    }
    if (arrived.fault) throw `${ErrorEnum.INVALID_INPUT}: ${arrived.fault}`;
    return { collarIds: [...collarIds], portions: unpacked(packed) };
  }
}

function faultIn(events: readonly AnyEventDto[]): string | undefined {
  for (const event of events) {
    const fault = findEventFault(event);
    if (fault) return `${fault.field} ${fault.reason}`;
  }
  return undefined;
}

function* unpacked(packed: readonly Buffer[]): Generator<AnyEventDto[]> {
  for (const portion of packed) yield packr.unpack(portion);
}
