import { Packr } from 'msgpackr';
import { ErrorEnum } from '#common/error.enum';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { ImportPortion } from '#common/records/events/import-portion';

const IDLE_MILLISECONDS = 120_000;

const packr = new Packr();

interface ArrivingImport {
  collarIds: Set<number>;
  /** Packed, because millions of records would fill the heap. */
  packed: Buffer[];
  idle?: NodeJS.Timeout;
}

export interface WholeImport {
  collarIds: number[];
  portions: Iterable<AnyEventDto[]>;
}

/** The imports that are still on their way from a page. One that its page has left is given up, with nothing stored. */
export class ArrivingImports {
  private readonly arriving = new Map<string, ArrivingImport>();

  /** Answers the whole import, once this is its last portion. */
  add(events: AnyEventDto[], { importId, index, moreFollows }: ImportPortion): WholeImport | undefined {
    const { collarIds, packed, idle }: ArrivingImport = this.arriving.get(importId) ?? {
      collarIds: new Set(),
      packed: [],
    };
    clearTimeout(idle);
    this.arriving.delete(importId);
    if (packed.length !== index) throw `${ErrorEnum.INVALID_INPUT}: the import was interrupted`;
    for (const { idDevice } of events) collarIds.add(idDevice);
    packed.push(packr.pack(events));
    if (!moreFollows) return { collarIds: [...collarIds], portions: unpacked(packed) };
    const giveUp = () => this.arriving.delete(importId);
    this.arriving.set(importId, { collarIds, packed, idle: setTimeout(giveUp, IDLE_MILLISECONDS).unref() });
    return undefined;
  }
}

function* unpacked(packed: readonly Buffer[]): Generator<AnyEventDto[]> {
  for (const portion of packed) yield packr.unpack(portion);
}
