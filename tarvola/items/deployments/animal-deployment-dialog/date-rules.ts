import { type DatedDeployment, DateHelper } from '#web/shared/dates/date-helper';
import type { DeploymentFormValue, PickedDay } from './deployment-form';

export const dayStart = DateHelper.datePickerDateToIsoDayStart;
export const dayEnd = DateHelper.datePickerDateToIsoDayEnd;

type Instant = string | undefined;

const inOrder = (earlier: Instant, later: Instant) => !earlier || !later || earlier <= later;

const rule = (instantOf: (day: PickedDay) => Instant, allows: (instant: string) => boolean) => (day: PickedDay) => {
  const instant = instantOf(day);
  return !instant || allows(instant);
};

/**
 * The days that each calendar of the form offers. `ofAnimal` includes the deployment being edited; `others` are the
 * animal's and the collar's without it. A deployment may end after the death, when the collar is collected.
 */
export function dateRules(
  value: DeploymentFormValue,
  ofAnimal: readonly DatedDeployment[],
  others: readonly DatedDeployment[],
) {
  const birth = dayStart(value.dateOfBirth);
  const death = dayStart(value.dateOfDeath);
  const start = dayStart(value.startDate);
  const end = value.closeDeployment ? dayEnd(value.endDate) : undefined;
  const firstStart = DateHelper.deploymentsFirstStartDate(ofAnimal);
  const lastStart = DateHelper.deploymentsLastStartDate(ofAnimal);
  return {
    dateOfBirth: rule(dayStart, (day) => [death, firstStart, start].every((later) => inOrder(day, later))),
    dateOfDeath: rule(dayStart, (day) => [birth, lastStart, start].every((earlier) => inOrder(earlier, day))),
    startDate: rule(
      dayStart,
      (day) => inOrder(birth, day) && inOrder(day, death) && DateHelper.isValidStartDate(day, end, others),
    ),
    endDate: rule(dayEnd, (day) => inOrder(birth, day) && DateHelper.isValidEndDate(day, start, others)),
  };
}
