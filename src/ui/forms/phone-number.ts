/** Numbers of Chinese mobile phones. */
export const isMobileNumber = (text: string) => /^1[3-9]\d{9}$/.test(text);

/**
 * A phone number without the blanks, dashes and country code that address books put into it. What is no number, such as
 * the name of an account, stays as it is.
 */
export function phoneNumber(typed: string): string {
  const digits = typed.normalize('NFKC').replace(/[^+\d]/g, '');
  const number = digits.replace(/^(\+|00)?86(?=1\d{10}$)/, '');
  return isMobileNumber(number) && !/\p{L}/u.test(typed) ? number : typed.trim();
}
