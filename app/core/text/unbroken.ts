// A line may break after a hyphen, and so within "Wi-Fi". Burmese and Thai have no spaces between words: phones break
// their lines by a dictionary, often within a syllable or a technical term.

export { plainText } from '../../platform/plainText';

const WORD_JOINER = '\u2060';
const ZERO_WIDTH_SPACE = '\u200b';

const NO_BREAK_AFTER = /Wi-(?=Fi)|[\u1000-\u109f](?=[\u1000-\u1021]\u1037?\u103a)|[\u1000-\u1021](?=[\u1000-\u102a])/g;

const THAI_WORDS =
  /ซูเปอร์มาร์เก็ต|อินเทอร์เฟซ|พาร์ทเนอร์|แบนด์วิดท์|เวิร์กช็อป|วิดีโอคอล|โปรเจกต์|เครือข่าย|ไคลเอนต์|เราเตอร์|รีสตาร์ท|อัปลิงก์|แพ็กเก็ต|ดูเพล็กซ์|แบ็กสแลช|อัปเกรด|อัปโหลด|ทราฟฟิก|ออฟไลน์|เช็กอิน|ซีเรียล|โรมมิ่ง|สมาร์ท|มือถือ|คลาวด์|อัปเดต|ซีรีส์|มาสก์|ลิงก์|หนึ่ง|คอนโด|กลับ|เช็ก|ลูป/g;
/** Before each sign that doesn't stand above or below another. */
const THAI_SIGN = /(?!^)(?=[^\u0e31\u0e33-\u0e3a\u0e47-\u0e4e])/g;

/** Returns a name for the screen, with invisible signs. Don't store, compare or read out the result. */
export const unbrokenName = (name: string): string => name.replace(NO_BREAK_AFTER, `$&${WORD_JOINER}`);

/** Thai sentences have no full stop, so long texts count as sentences. */
const SENTENCE = /[.!?。！？။]$|^[\u0e00-\u0e7f].{39}/;

/** Keeps words together by invisible signs. Only in sentences: labels may be names that are stored and compared. */
export const unbroken = (text: string): string => {
  if (!SENTENCE.test(text)) return text;
  return text
    .replace(NO_BREAK_AFTER, `$&${WORD_JOINER}`)
    .replace(THAI_WORDS, (word) => ZERO_WIDTH_SPACE + word.replace(THAI_SIGN, WORD_JOINER) + ZERO_WIDTH_SPACE);
};
