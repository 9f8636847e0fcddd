/*
 * Guards two kinds of event request: one method accepts only what RequestHelp.isAnimal confirms,
 * the other only what it denies, and both refuse a request that is missing.
 */
import { ErrorEnum } from '#common/error.enum';
import type { EventRequestDto } from '#common/records/events/event-request';
import { RequestHelp } from '../help/request.help';
import { BasicCheck } from './basic-check';

/** An event request names either animals or devices. */
export class RequestCheck {
  static animal(request: EventRequestDto): void {
    BasicCheck.do(request && RequestHelp.isAnimal(request), ErrorEnum.INVALID_INPUT);
  }

  static collar(request: EventRequestDto): void {
    BasicCheck.do(request && !RequestHelp.isAnimal(request), ErrorEnum.INVALID_INPUT);
  }
}
