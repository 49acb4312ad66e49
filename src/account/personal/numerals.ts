/**
 * Writes whole numbers in Chinese by cutting them into sections of four digits, from the lowest
 * up, and putting each in front of the text so far.
 */
const digits = '零一二三四五六七八九';
const places = ['', '十', '百', '千'];
const sections = ['', '万', '亿', '万亿', '亿亿'];

/** A number from 0 to 9999 in Chinese; nothing for 0. */
function sectionToChinese(number: number): string {
  let text = '';
  let needsZero = false;
  for (let place = 0, rest = number; rest; place += 1, rest = Math.floor(rest / 10)) {
    const digit = rest % 10;
    if (digit) text = `${digits[digit]}${places[place]}${text}`;
    else if (needsZero) text = `零${text}`;
    // A zero is written only after a digit, so 1001 gets one 零 and 10 none.
    needsZero = digit > 0;
  }
  return text;
}

/** A whole number in Chinese: 1010 is 一千零一十. */
export function transformToChinese(number: number): string {
  let rest = Math.floor(number);
  if (!rest) return '零';
  let text = '';
  let needsZero = false;
  for (let place = 0; rest > 0; place += 1, rest = Math.floor(rest / 10_000)) {
    const section = rest % 10_000;
    if (needsZero) text = `零${text}`;
    if (section) text = `${sectionToChinese(section)}${sections[place]}${text}`;
    // A section below 1000 lacks its leading digit: 10,001 becomes 一万零一.
    needsZero = section > 0 && section < 1000;
  }
  return text;
}
