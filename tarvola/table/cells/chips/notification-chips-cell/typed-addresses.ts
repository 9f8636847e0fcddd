import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { CustomValidators } from '#web/shared/forms/custom-validators';

export function notificationAddressValidator({
  value,
}: Pick<AbstractControl<unknown>, 'value'>): ValidationErrors | null {
  if (typeof value !== 'string') return { invalidPhone: true };
  if (CustomValidators.getAddressType(value) === 'EMAIL') {
    return CustomValidators.isValidEmail(value) ? null : { pattern: true };
  }
  return CustomValidators.isValidPhone(value) ? null : { invalidPhone: true };
}

/**
 * Cuts typed text into addresses. Once the entry is finished, a phone number written in groups counts as one;
 * before that, its first groups could already pass for a shorter number.
 */
export function splitAddresses(text: string, isFinished: boolean): string[] {
  const isGroupedNumber = (part: string) =>
    CustomValidators.phoneAllowedCharacters.test(part) && CustomValidators.isValidPhone(part.trim());
  return text
    .split(/[,;]/)
    .flatMap((part) => (isFinished && isGroupedNumber(part) ? part.replace(/\s/g, '') : part.split(/\s/)))
    .filter(Boolean);
}
