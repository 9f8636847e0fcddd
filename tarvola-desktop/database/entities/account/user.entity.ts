import { ErrorEnum } from '#common/error.enum';
import type { UserDto } from '#common/records/account/user';
import type { ItemDto } from '#common/records/items/item';
import { Column, Table } from '../../schema/decorators';
import { pick, present, rowOf, splitList } from '../row-fields';

const FIELDS = [
  'id',
  'name',
  'firstName',
  'lastName',
  'phone',
  'organisation',
  'newsletter',
  'ignoreNotificationLimit',
] as const;

/** A user who has signed in on this computer, or one known only as the address of a share. */
@Table('user_entity')
export class UserEntity {
  @Column('integer') id?: number;
  /** Always in lower case. */
  @Column('text') userEmail!: string;
  @Column('text') name?: string;
  @Column('text') firstName?: string;
  @Column('text') lastName?: string;
  @Column('text') phone?: string;
  @Column('text') organisation?: string;
  @Column('boolean') newsletter?: boolean;
  @Column('boolean') ignoreNotificationLimit?: boolean;
  @Column('text') addressList?: string;
  /** What the offline login checks. It never leaves the database in a record. */
  @Column('text') passwordHash?: string;
  /** The end of the user's last completed synchronisation. */
  @Column('integer') syncTimestamp?: number;
  @Column('boolean') doUpload!: boolean;

  static syncColumns() {
    return [...FIELDS, 'addressList', 'passwordHash', 'doUpload'];
  }

  static fromDto(dto: UserDto, passwordHash?: string): UserEntity {
    if (!dto.email) {
      throw ErrorEnum.INVALID_INPUT;
    }
    return rowOf(UserEntity, {
      ...pick(dto, FIELDS),
      userEmail: dto.email.toLowerCase(),
      addressList: dto.addressList?.join(),
      passwordHash,
      doUpload: false,
    });
  }

  static fromEmail(email: string): UserEntity {
    return UserEntity.fromDto({ email });
  }

  static fromEmails(emails: readonly string[]): UserEntity[] {
    return emails.map(UserEntity.fromEmail);
  }

  /** A row for everybody in the item's share list, the signed-in user included. */
  static otherFromItemDto({ shares }: ItemDto): UserEntity[] {
    return (shares ?? []).map(({ email }) => UserEntity.fromEmail(email));
  }

  static otherFromItemDtos(dtos: readonly ItemDto[]): UserEntity[] {
    return dtos.flatMap(UserEntity.otherFromItemDto);
  }

  /** The newsletter is all that users change here. */
  static updateFromDto({ newsletter }: UserDto) {
    return { newsletter };
  }

  toDto(): UserDto {
    return present({ ...pick(this, FIELDS), email: this.userEmail, addressList: splitList(this.addressList) });
  }
}
