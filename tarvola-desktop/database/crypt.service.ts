import bcrypt from 'bcrypt';
import { ErrorEnum } from '#common/error.enum';
import { UserEntity } from './entities/account/user.entity';
import { SelectQuery } from './queries/select.query';

const costFactor = 10;

/** The password hash that lets a user sign in without the cloud. */
export class CryptService {
  static createHash(password: string): Promise<string> {
    return bcrypt.hash(password, costFactor);
  }

  /** Fails unless this is the password with which the user last synchronised. */
  static async validatePassword(password: string): Promise<void> {
    const hash = (await SelectQuery.own(UserEntity))?.passwordHash;
    if (!hash) throw ErrorEnum.USERNAME;
    if (!(await bcrypt.compare(password, hash))) throw ErrorEnum.PASSWORD;
  }
}
