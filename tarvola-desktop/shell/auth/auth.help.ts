import { UserEntity } from '#desktop/database/entities/account/user.entity';
import { SelectQuery } from '#desktop/database/queries/select.query';
import { LogUtil } from '#desktop/support/log.util';

export class AuthHelp {
  /** The address as the local database spells it; in lower case when it does not know it. */
  static async findUsername(username: string): Promise<string> {
    const typed = username.toLowerCase();
    const users = await SelectQuery.lazyByKey(UserEntity);
    const matches = users.map(({ userEmail }) => userEmail).filter((email) => email.toLowerCase() === typed);
    if (matches.length > 1) LogUtil.do(`multiple usernames found! ${JSON.stringify(matches)}`);
    return matches.at(0) ?? typed;
  }
}
