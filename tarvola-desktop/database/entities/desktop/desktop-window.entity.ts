/*
 * Keeps the size, position and maximized state of the main window in a single row, and converts
 * between that row and a plain record.
 */
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';

export interface DesktopWindowDto {
  height?: number;
  width?: number;
  x?: number;
  y?: number;
  isMaximized?: boolean;
}

/** The normal bounds that the main window had when it last closed. */
@Table('desktop_window_entity')
export class DesktopWindowEntity {
  /**
   * Fixed, so that saving again replaces the one row and does not add another.
   */
  @Column('integer') id = 1;
  @Column('integer') width?: number;
  @Column('integer') height?: number;
  @Column('integer') x?: number;
  @Column('integer') y?: number;
  @Column('boolean') isMaximized?: boolean;

  constructor({ height, width, x, y, isMaximized }: DesktopWindowDto) {
    // Field initialisers run before the constructor body. The assignment therefore wins over them,
    // and `id`, which is not in it, keeps its 1.
    Object.assign(this, { height, width, x, y, isMaximized });
  }

  static fromDto(dto: DesktopWindowDto): DesktopWindowEntity {
    return new DesktopWindowEntity(dto);
  }

  static syncColumns() {
    return ['height', 'width', 'x', 'y', 'isMaximized'];
  }

  static isSqliteOnly() {
    return true;
  }

  toDto(): DesktopWindowDto {
    const { height, width, x, y, isMaximized } = this;
    return ConvertUtil.deleteEmpty({ height, width, x, y, isMaximized });
  }
}
