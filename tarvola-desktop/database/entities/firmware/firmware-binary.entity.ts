import { Column, Table } from '../../schema/decorators';

/** The image of a firmware version. Each kind of database has its own table: ask `EntityHelp.firmwareBinary`. */
export abstract class AbstractFirmwareBinaryEntity {
  /** The firmware version. */
  @Column('text') id: string;
  @Column('binary') binary: Uint8Array;

  constructor(binary: Uint8Array, firmwareVersionId: string) {
    this.id = firmwareVersionId;
    this.binary = binary;
  }
}

@Table('firmware_binary_entity')
export class FirmwareBinaryEntity extends AbstractFirmwareBinaryEntity {}

@Table('firmware_binary_postgres_entity')
export class FirmwareBinaryPostgresEntity extends AbstractFirmwareBinaryEntity {}
