/*
 * Checks e-mail addresses and phone numbers, as validators for form controls and as plain
 * functions on strings. `email`, `phone` and `mobilePhone` let an empty value pass, so a mandatory
 * field needs a rule of its own; `address` refuses it.
 */
import type { AbstractControl, ValidationErrors } from '@angular/forms';
// Only the full metadata can tell mobile numbers from fixed lines.
import { parsePhoneNumberFromString } from 'libphonenumber-js/max';

export class CustomValidators {
  static readonly emailRegex = /^[a-zA-Z0-9._%+-]+@[a-zA-Z0-9.-]+\.[a-zA-Z]{2,}$/;
  static readonly phoneAllowedCharacters = /^[0-9+\-\s()]+$/;

  static email({ value }: AbstractControl): ValidationErrors | null {
    return !value || CustomValidators.isValidEmail(value) ? null : { email: true };
  }

  static phone({ value }: AbstractControl): ValidationErrors | null {
    return value ? CustomValidators.validatePhone(value, false) : null;
  }

  static mobilePhone({ value }: AbstractControl): ValidationErrors | null {
    return value ? CustomValidators.validatePhone(value, true) : null;
  }

  /** A notification address: an e-mail address or a phone number, by what the text looks like. */
  static address({ value }: { value: unknown }): ValidationErrors | null {
    if (typeof value !== 'string') return { invalidPhone: true };
    if (CustomValidators.getAddressType(value) === 'EMAIL') {
      return CustomValidators.isValidEmail(value) ? null : { pattern: true };
    }
    return CustomValidators.isValidPhone(value) ? null : { invalidPhone: true };
  }

  /**
   * The first check that fails gives the message. "0151 23456789" stops at the missing country
   * code, before the parser, which is given no default country, could only call it invalid.
   */
  static validatePhone(text: string, mobile: boolean): ValidationErrors | null {
    const failure = (message: string) => ({ [mobile ? 'mobilePhone' : 'phone']: { message } });
    if (!CustomValidators.phoneAllowedCharacters.test(text)) {
      return failure('Allowed characters: digits, +, -, spaces, ()');
    }
    if (!text.trim().startsWith('+')) return failure('Country code is missing (must start with +)');
    const number = parsePhoneNumberFromString(text);
    if (!number?.isValid()) return failure('Invalid phone number');
    const type = number.getType();
    // Where mobile and fixed lines share number ranges, as in the US, the library cannot tell them
    // apart and answers FIXED_LINE_OR_MOBILE. Such a number gets the benefit of the doubt.
    if (mobile && type !== 'MOBILE' && type !== 'FIXED_LINE_OR_MOBILE') return failure('Invalid mobile phone number');
    return null;
  }

  static getAddressType(text: string | null | undefined): 'EMAIL' | 'SMS' {
    return text && !text.includes('@') && /^[+(\d]/.test(text) ? 'SMS' : 'EMAIL';
  }

  static isValidEmail(text: string): boolean {
    return CustomValidators.emailRegex.test(text);
  }

  static isValidPhone(text: string): boolean {
    // Accepts the 00 prefix, which `validatePhone` refuses: "0049 30 123456" is read as "+49 30
    // 123456".
    return parsePhoneNumberFromString(text.replace(/^00/, '+'))?.isValid() ?? false;
  }
}
