/*
 * Hands out the map key and sends issue reports, both through MiscApi. A report is measured first,
 * then its files are brought into the shape of attachments, and the log files join them if the
 * caller asks for them.
 */
import { ErrorEnum } from '#common/error.enum';
import type { MapKeyDto } from '#common/records/account/map-identity';
import type { IssueFileDto } from '#common/records/desktop';
import type { SuccessResult } from '#common/records/result';
import { CatchUtil } from '#desktop/support/catch.util';
import { LogUtil } from '#desktop/support/log.util';
import { MiscApi } from '#desktop/sync/clients/misc.api';

const maxIssueBytes = 30_000_000;
const maxIssueFiles = 50;

/** The map key and the issue report. */
export class MiscService {
  static gmak(): Promise<MapKeyDto> {
    return MiscApi.gmak();
  }

  /** The log files do not count against the limits. */
  @CatchUtil.success
  static async reportIssue(
    subject: string,
    description: string,
    files: IssueFileDto[] = [],
    doSendLogs = false,
  ): Promise<SuccessResult> {
    const bytes = files.reduce((sum, { content }) => sum + content.byteLength, 0);
    // Exactly 30,000,000 bytes in 50 files still pass. One byte or one file more is refused before
    // anything is sent.
    if (bytes > maxIssueBytes || files.length > maxIssueFiles) throw ErrorEnum.FILES_TOO_LARGE;
    // An empty type falls back to the general binary type just as a missing one does.
    const attachments = files.map(({ name, content, type }) => ({
      filename: name,
      content,
      contentType: type || 'application/octet-stream',
    }));
    await MiscApi.reportIssue(subject, description, [...attachments, ...(doSendLogs ? LogUtil.files() : [])]);
    return { success: true };
  }
}
