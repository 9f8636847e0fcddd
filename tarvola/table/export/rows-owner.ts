import { memberOf } from '#web/shared/objects/member-of';
import { rowId } from '../selection/row-ids';

/** Finds out whose rows a file holds, while they are written. */
export class RowsOwner {
  private first: unknown;
  private count = 0;
  private haveOneDevice = true;

  add(rows: readonly unknown[]): void {
    if (this.count === 0) this.first = rows[0];
    this.count += rows.length;
    const device = rowId(this.first, 'idDevice');
    this.haveOneDevice &&= rows.every((row) => rowId(row, 'idDevice') === device);
  }

  /** The part of a file name that tells it. */
  get title(): string {
    const device = rowId(this.first, 'idDevice');
    if (device && this.haveOneDevice) return `Collar${device}-`;
    const name = this.count === 1 && memberOf(this.first, 'name');
    return name ? `${name}-` : '';
  }
}
