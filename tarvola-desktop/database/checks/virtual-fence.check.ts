/*
 * Refuses a missing or empty list of fence rules, then throws whatever fault findFenceFault
 * reports; the limits on points and coordinates are applied there.
 */
import { ErrorEnum } from '#common/error.enum';
import { findFenceFault } from '#common/fence-fault';
import type { VirtualFenceConstructionRuleDto } from '#common/records/schedules/virtual-fence';
import { BasicCheck } from './basic-check';

export class VirtualFenceCheck {
  static write(rules: readonly Partial<VirtualFenceConstructionRuleDto>[] | null | undefined): void {
    BasicCheck.do(rules?.length, ErrorEnum.FENCE_NO_RULES);
    const fault = findFenceFault(rules);
    if (fault) throw fault;
  }
}
