import type { SharedMotionFileDto } from '#common/records/motion/motion-file';
import type { CloudStore } from '../cloud/store/cloud-store';
import { MotionImage } from '../motion/motion-image';
import { SECTOR_SIZE } from '../motion/run-encoder';
import { SimulatedWalk } from '../motion/simulated-walk';
import { DAY, iso, SECOND } from './time';

export interface SharedMotionFile {
  record: SharedMotionFileDto;
  /** The motion file itself. It is made when somebody downloads it, and sent compressed. */
  content(): Uint8Array;
}

const filesOfWalks = new WeakMap<object, SharedMotionFile[]>();

function filesOf(walk: SimulatedWalk): SharedMotionFile[] {
  return (['ACC', 'MAG'] as const).map((dataType) => {
    const file = walk.file(dataType);
    // As the sector's header states it.
    const latestSectorTime = file.latestSectorTime - (file.latestSectorTime % SECOND);
    return {
      record: {
        ...file,
        latestSectorTime,
        size: file.numberOfSectors * SECTOR_SIZE,
        createdDateTime: iso(walk.end + DAY),
      },
      content: () => new MotionImage(walk.recording(dataType)).read(0, file.numberOfSectors),
    };
  });
}

/** The recordings that the maker has shared; a user is offered those of the own collars. */
export function sharedMotionFiles({ state: { recordedWalk } }: CloudStore): SharedMotionFile[] {
  if (!recordedWalk) return [];
  const files = filesOfWalks.get(recordedWalk) ?? filesOf(new SimulatedWalk(recordedWalk));
  filesOfWalks.set(recordedWalk, files);
  return files;
}
