/*
 * Queues a change to a deployment made offline and hands it back as an entry for the replay. The
 * record is kept as JSON, so the former values that an edit has noted travel with it.
 */
import type { DeploymentDto } from '#common/records/items/deployment';
import { ConvertUtil } from '#desktop/support/convert.util';
import { Column, Table } from '../../schema/decorators';
import { DeploymentEntity } from '../items/deployment.entity';
import { fromJson, toJson } from '../json-column';
import { AbstractUploadEntity, type UploadAction } from './abstract-upload.entity';
import type { DeploymentQueueEntry, EditedRecord } from './upload-queue-entry';

@Table('deployment_upload_entity')
export class DeploymentUploadEntity extends AbstractUploadEntity {
  @Column('text') action: UploadAction;
  @Column('text') dtoString?: string;
  @Column('boolean') confirmAnimalDeletion?: boolean;

  /**
   * The base constructor sets the time, so the order in which these objects are created is the
   * order of replay.
   */
  constructor(action: UploadAction, id: number, dto?: EditedRecord<DeploymentDto>, confirmAnimalDeletion?: boolean) {
    super(id);
    this.action = action;
    this.dtoString = toJson(dto);
    this.confirmAnimalDeletion = confirmAnimalDeletion;
  }

  toDto(): DeploymentQueueEntry {
    // The entry carries the time because it is the row's key.
    return ConvertUtil.deleteEmpty<DeploymentQueueEntry>({
      time: this.time,
      class: 'DeploymentUpload',
      channel: this.action,
      target: DeploymentEntity,
      id: this.id,
      dto: fromJson(this.dtoString),
      confirmAnimalDeletion: this.confirmAnimalDeletion,
    });
  }
}
