import { ErrorEnum } from '#common/error.enum';

const IDLE_MILLISECONDS = 120_000;

/** Long results that pages take in portions. One that its page has left, as when the window was closed, ends by itself. */
export class Readings<Row> {
  private readonly waiting = new Map<number, { portions: AsyncGenerator<Row[]>; idle: NodeJS.Timeout }>();
  private lastId = 0;

  /** Answers the number under which to ask for the portions. */
  start(portions: AsyncGenerator<Row[]>): number {
    const id = ++this.lastId;
    this.keep(id, portions);
    return id;
  }

  /** Answers an empty portion after the last one. */
  async next(id: number): Promise<Row[]> {
    const reading = this.waiting.get(id);
    if (!reading) throw ErrorEnum.INVALID_INPUT;
    clearTimeout(reading.idle);
    this.waiting.delete(id);
    const { done, value } = await reading.portions.next();
    if (done) return [];
    this.keep(id, reading.portions);
    return value;
  }

  private keep(id: number, portions: AsyncGenerator<Row[]>): void {
    const end = () => {
      this.waiting.delete(id);
      void portions.return(undefined);
    };
    this.waiting.set(id, { portions, idle: setTimeout(end, IDLE_MILLISECONDS).unref() });
  }
}
