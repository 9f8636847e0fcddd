import { ErrorEnum } from '#common/error.enum';
import { Lib } from '#desktop/support/lib';
import { LibService } from '../lib.service';
import { BasicCheck } from './basic-check';

const SESSION_KEYS = ['collarId', 'dataType', 'binFormat'] as const;

export class MotionCheck {
  /** Decorator: the operation fails with "no access" while the motion folder cannot be read and written. */
  static access<Args extends unknown[], Result>(
    _target: object,
    _name: string,
    descriptor: TypedPropertyDescriptor<(...args: Args) => Promise<Result>>,
  ): void {
    const operation = descriptor.value;
    if (!operation) return;
    descriptor.value = async function (this: unknown, ...args) {
      BasicCheck.do(LibService.databaseConnection?.motionBinAccess, ErrorEnum.NO_ACCESS);
      return operation.apply(this, args);
    };
  }

  /** Passes where the provider knows no scopes. */
  static uploadAccess(): void {
    BasicCheck.authorized(Lib.provider.hasScopes?.(['WILDLIFE_UPLOAD', 'MANUFACTURING_ADMIN']) ?? true);
  }

  /** Sessions are read together only when they are of one collar, one sensor and one file format. */
  static sessions(sessions: readonly Partial<Record<(typeof SESSION_KEYS)[number], unknown>>[]): void {
    const areAlike = sessions.every((session) => SESSION_KEYS.every((key) => session[key] === sessions[0][key]));
    BasicCheck.do(areAlike, ErrorEnum.INVALID_SESSION_GROUP);
  }
}
