/*
 * Gathers the checks of each subject under one class, which inherits the basic ones as static
 * methods.
 */
import { BasicCheck } from './basic-check';
import { DeadReckoningCheck } from './dead-reckoning.check';
import { DeploymentCheck } from './deployment.check';
import { ItemCheck } from './item.check';
import { MotionCheck } from './motion.check';
import { RequestCheck } from './request.check';
import { RoleCheck } from './role.check';
import { ScheduleCheck } from './schedule.check';
import { ShareCheck } from './share.check';
import { VirtualFenceCheck } from './virtual-fence.check';

/** The entry for all access and input checks. */
export class Check extends BasicCheck {
  /**
   * The classes are read while `Check` is being defined. A subject check should therefore import
   * `BasicCheck`, as `DeadReckoningCheck` does, because importing `Check` there would close a
   * cycle.
   */
  static readonly deployment = DeploymentCheck;
  static readonly request = RequestCheck;
  static readonly item = ItemCheck;
  static readonly role = RoleCheck;
  static readonly share = ShareCheck;
  static readonly schedule = ScheduleCheck;
  static readonly virtualFence = VirtualFenceCheck;
  static readonly motion = MotionCheck;
  static readonly deadReckoning = DeadReckoningCheck;
}
