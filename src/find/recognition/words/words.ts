/** Scripts that write no spaces between words. The long sound mark belongs to two of them, and so to none. */
const unspaced = String.raw`\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}ー`;
const letterOrWord = new RegExp(
  String.raw`[${unspaced}]\p{M}*|(?:[^\P{L}${unspaced}]+|[\p{N}\p{M}]+)+`,
  'gu',
);
const word = /[\p{L}\p{N}\p{M}]+/gu;
/** Told at a glance, as most texts of most pages hold none of these letters. */
const mayBeUnspaced = /[\u0e00-\u109f\u1780-\u17ff\u2e80-\uffef]/;
const otherWidth = /[\uff00-\uffef]+|[\u3040-\u30ff][\u3099\u309a]/g;

/** In small letters, each as wide as it usually is: "ｻｰﾊﾞｰ" and "サーバー" are the same to people. */
export const toPlainLetters = (text: string): string =>
  (mayBeUnspaced.test(text) ? text.replace(otherWidth, wide => wide.normalize('NFKC')) : text).toLowerCase();

/** Scripts that write without spaces give their letters: a part of a text is split as it is in the whole. */
export function splitWords(text: string): string[] {
  const plain = toPlainLetters(text);
  return plain.match(mayBeUnspaced.test(plain) ? letterOrWord : word) ?? [];
}

let segmenter: Intl.Segmenter | undefined;

/** The words of a name, as people read them: "データベース" is no "データ" with something more. */
export function wordsOfName(name: string): string[] {
  const plain = toPlainLetters(name);
  if (!mayBeUnspaced.test(plain)) return plain.match(word) ?? [];
  segmenter ??= new Intl.Segmenter('ja', { granularity: 'word' });
  return Array.from(segmenter.segment(plain), ({ segment }) => segment)
    .flatMap(part => part.match(word) ?? [])
    .map(withoutLastMark);
}

/** "サーバー" may be written "サーバ". */
const withoutLastMark = (part: string): string => part.replace(/(?<=..)ー$/u, '');

export const isNumber = (word: string): boolean => /^\p{N}+$/u.test(word);

/** A long text in four letters or digits, such as "k3f9". */
export function toShort(text: string): string {
  let hash = 2166136261;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619);
  return ((hash >>> 0) % 36 ** 4).toString(36);
}
