import { RoleEnum } from '#common/records/role';
import { TimeUtil } from './time.util';

const rolesByRights: readonly string[] = Object.values(RoleEnum);

/** Each order sorts in place, keeps equal elements in their order and returns the list. */
export class SortUtil {
  /** The highest role first, then by address. */
  static shares<Share extends { role: string; userEmail?: string | null }>(shares: Share[]): Share[] {
    return shares.sort(
      (first, second) =>
        rolesByRights.indexOf(second.role) - rolesByRights.indexOf(first.role) ||
        (first.userEmail && second.userEmail ? first.userEmail.localeCompare(second.userEmail) : 0),
    );
  }

  static time<Time extends number | string>(times: Time[]): Time[] {
    return times.sort((first, second) => TimeUtil.duration(second, first));
  }

  static byDate<Element>(list: Element[], dateOf: (element: Element) => string): Element[] {
    return list.sort((first, second) => TimeUtil.duration(dateOf(second), dateOf(first)));
  }

  static asc<Key extends string, Element extends Record<Key, number>>(list: Element[], key: Key): Element[] {
    return list.sort((first, second) => first[key] - second[key]);
  }

  /** Downloads that carry bookkeeping rows come first. */
  static eventDownloads<Download extends { metas?: unknown }>(downloads: Download[]): Download[] {
    return downloads.sort((first, second) => Number(Boolean(second.metas)) - Number(Boolean(first.metas)));
  }
}
