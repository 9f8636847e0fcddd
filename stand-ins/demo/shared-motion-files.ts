import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import type { CloudStore } from '../cloud/store/cloud-store';

export interface SharedMotionFile {
  record: SharedMotionFileDto;
  /** The motion file itself. It is made when somebody downloads it, and sent compressed. */
  content(): Uint8Array;
}

/** The recordings that the maker has shared; a user is offered those of the own collars. */
export function sharedMotionFiles(_store: CloudStore): SharedMotionFile[] {
  return [];
}
