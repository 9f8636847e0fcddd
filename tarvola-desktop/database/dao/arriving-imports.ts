import { deserialize, serialize } from 'node:v8';
import { ErrorEnum } from '#common/error.enum';
import type { AnyEventDto } from '#common/records/events/any-event';
import type { ImportPortion } from '#common/records/events/import-portion';

const IDLE_MILLISECONDS = 120_000;

/** The imports that are still on their way from a page. One that its page has left is given up, with nothing stored. */
export class ArrivingImports {
  /** Packed, because millions of records would fill the heap. */
  private readonly arriving = new Map<string, { portions: Buffer[]; idle: NodeJS.Timeout }>();

  /** Answers all portions of the import, once this is the last one. */
  add(events: AnyEventDto[], { importId, index, moreFollows }: ImportPortion): Iterable<AnyEventDto[]> | undefined {
    const { portions = [], idle } = this.arriving.get(importId) ?? {};
    clearTimeout(idle);
    this.arriving.delete(importId);
    if (portions.length !== index) throw `${ErrorEnum.INVALID_INPUT}: the import was interrupted`;
    portions.push(serialize(events));
    if (!moreFollows) return unpacked(portions);
    const giveUp = () => this.arriving.delete(importId);
    this.arriving.set(importId, { portions, idle: setTimeout(giveUp, IDLE_MILLISECONDS).unref() });
    return undefined;
  }
}

function* unpacked(portions: readonly Buffer[]): Generator<AnyEventDto[]> {
  for (const portion of portions) yield deserialize(portion);
}
