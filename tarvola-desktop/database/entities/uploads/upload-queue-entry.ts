import type { Edit } from '#common/records/edits';
import type { AnyItemDto } from '#common/records/items/any-item';
import type { DeploymentDto } from '#common/records/items/deployment';
import type { ShareDto } from '#common/records/items/share';
import type { OfflineCommandDto } from '#common/records/schedules/command';
import type { ItemClass } from '../../help/item.help';
import type { DeploymentEntity } from '../items/deployment.entity';
import type { UploadAction } from './abstract-upload.entity';

/** A record that was changed offline. Without an edit, as earlier versions have queued it, all of it is the change. */
export type EditedRecord<Dto> = Dto & { edit?: Edit };

interface QueueEntry {
  time: number;
  /** The cloud was asked for the change, and has not answered. */
  isSent?: boolean;
}

interface ActionQueueEntry extends QueueEntry {
  channel: UploadAction;
  id: number;
}

export interface ItemQueueEntry extends ActionQueueEntry {
  class: 'ItemUpload';
  target: ItemClass;
  dto?: EditedRecord<AnyItemDto>;
  queryFlag?: boolean;
}

export interface ShareQueueEntry extends ActionQueueEntry {
  class: 'ShareUpload';
  target: ItemClass;
  shares?: ShareDto[];
  keepAccess?: boolean;
}

export interface DeploymentQueueEntry extends ActionQueueEntry {
  class: 'DeploymentUpload';
  target: typeof DeploymentEntity;
  dto?: EditedRecord<DeploymentDto>;
  confirmAnimalDeletion?: boolean;
}

export interface CommandQueueEntry extends QueueEntry {
  class: 'ReadCommandUpload' | 'WriteCommandUpload';
  dto: OfflineCommandDto;
}

/** A queue record as the replay takes it; `class` tells the kinds apart. */
export type UploadQueueEntry = ItemQueueEntry | ShareQueueEntry | DeploymentQueueEntry | CommandQueueEntry;
