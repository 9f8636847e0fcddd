import { CustomValidators } from '#web/shared/forms/custom-validators';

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
