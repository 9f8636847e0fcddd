import type { MotionSessionDto } from '#common/records/motion/motion-file';
import type { MotionSessionGroup } from '../sessions/motion-session-group';
import { spanOf, type TimeSpan } from '../time/time-span';

/** Holds the samples with start ≤ time < end. */
export interface SamplePage extends TimeSpan {
  session: MotionSessionDto;
}

/** Cuts a group's time into pages of about `pageSize` samples. Every session begins a new page. */
export class SamplePages {
  private readonly timePerPage: number;
  private readonly sections: (SamplePage & { firstPage: number; pageCount: number })[] = [];

  /** `firstSampleTime` is where the first session's pages begin. */
  constructor(
    { sessions, sampleRate }: Pick<MotionSessionGroup, 'sessions' | 'sampleRate'>,
    firstSampleTime: number,
    private readonly pageSize: number,
  ) {
    this.timePerPage = (1000 * pageSize) / sampleRate;
    let firstPage = 0;
    for (const [index, session] of sessions.entries()) {
      const { start, end } = { ...spanOf(session), ...(index === 0 && { start: firstSampleTime }) };
      const pageCount = Math.max(1, Math.ceil((end - start) / this.timePerPage));
      this.sections.push({ session, start, end, firstPage, pageCount });
      firstPage += pageCount;
    }
  }

  /** The number of rows for which a paginator offers exactly these pages. */
  get dataCount(): number {
    const { start, end, firstPage, pageCount } = this.sections[this.sections.length - 1];
    const lastPageShare = (end - start) / this.timePerPage - (pageCount - 1);
    return (firstPage + pageCount - 1) * this.pageSize + Math.max(1, Math.round(lastPageShare * this.pageSize));
  }

  page(index: number): SamplePage | undefined {
    const section = this.sections.find(({ firstPage, pageCount }) => index < firstPage + pageCount);
    if (!section) return undefined;
    const border = (page: number) => section.start + (page - section.firstPage) * this.timePerPage;
    return { session: section.session, start: border(index), end: Math.min(border(index + 1), section.end) };
  }

  indexAt(session: MotionSessionDto, time: number): number | undefined {
    const section = this.sections.find((candidate) => candidate.session === session);
    return section && section.firstPage + Math.floor((time - section.start) / this.timePerPage);
  }
}
