import { isDateInAny } from '../../find/recognition/dates.ts';
import { isMeasure as isOneMeasure } from '../../find/recognition/row-names.ts';

/** What things are for the time being, or of which kind. In many lists it stands before the name, another in each row. */
const words = new Set(
  `open opened closed new used draft sent received read unread paid unpaid partly paid free booked reserved confirmed unconfirmed
  pending processing in progress in transit on the way on hold preparing packing packed ready shipped delivered out for delivery
  returned refunded cancelled canceled rejected declined approved accepted submitted waiting queued running started stopped
  paused done to do todo doing finished complete completed incomplete failed passed skipped blocked solved resolved unresolved
  reopened archived deleted published unpublished scheduled expired overdue due late active inactive enabled disabled
  on off online offline away busy available unavailable invisible connected disconnected synced syncing uploading downloading
  sold out in stock out of stock sale sold low stock back soon popular featured bestseller
  high medium low urgent critical normal important minor major optional required info warning error success stable
  admin administrator owner editor viewer guest member user manager moderator author contributor
  public private shared locked unlocked verified unverified pinned muted missed incoming outgoing won lost live
  selected unselected checked unchecked taken occupied
  today tomorrow yesterday now
  offen neu entwurf bezahlt unbezahlt versandt unterwegs geliefert zugestellt storniert abgelehnt genehmigt in bearbeitung wartend
  erledigt fertig aktiv inaktiv gelesen ungelesen gesendet gebucht frei belegt überfällig hoch mittel niedrig dringend heute morgen gestern
  ouvert fermé nouveau brouillon payé impayé expédié livré annulé refusé approuvé en cours en attente terminé actif inactif lu non lu
  envoyé réservé libre occupé urgent haute moyenne basse aujourd'hui demain hier
  abierto abierta cerrado cerrada nuevo nueva borrador pagado pagada pendiente enviado enviada entregado entregada cancelado cancelada
  rechazado aprobado en curso en proceso terminado activo inactivo leído no leído reservado ocupado urgente alta media baja hoy mañana ayer`
    .split('\n')
    .flatMap(line => line.trim().split(' ')),
);

const japanese =
  /^(新規|新着|未読|既読|完了|未完了|未着手|着手|進行中|処理中|準備中|対応中|作業中|配送中|配達中|発送中|輸送中|使用中|通話中|取り込み中|保留中?|確認中|審査中|公開中?|非公開|下書き|承認|却下|中止|停止中?|失敗|成功|有効|無効|期限切れ|予約|満席|空席|売り切れ|品切れ|在庫(あり|なし|切れ)|セール|高|中|低|至急|緊急|重要|通常|オンライン|オフライン|退席中|管理者|編集者|閲覧者|所有者|ゲスト|メンバー|今日|明日|昨日|オン|オフ|未\S{1,3}|\S{1,4}済み?|\S{1,4}待ち)$/u;

const languages = 'en de fr es it pt nl sv da nb fi pl cs hu tr ru uk el ar he hi ja ko zh vi th id'.split(
  ' ',
);

export const isDay = (text: string): boolean => isDateInAny(text, languages);

/** Whether it says how something is or when, and not who or what it is. */
export const isState = (text: string): boolean =>
  japanese.test(text) ||
  isDay(text) ||
  text
    .toLowerCase()
    .split(/[\s-]+/)
    .every(word => words.has(word));

const longestUnit = 3;
const isNumber = (word = ''): boolean => /^\p{Nd}/u.test(word);

/** "80 kg × 5", "1 h 12 min". */
function isInNumbers(text: string): boolean {
  const words = text.match(/\p{L}+|\p{Nd}+/gu) ?? [];
  const isUnit = (word: string, at: number) => word.length <= longestUnit && isNumber(words[at - 1]);
  return words.length > 0 && words.every((word, at) => isNumber(word) || isUnit(word, at));
}

/** Who calls may have no other name. */
const phoneNumber = /^(?!\d{4}-\d\d-\d\d)\+?\d(?:[ ()/-]*\d){6,}$/;

/** "from € 90". */
const beforePrice = /^\p{L}{2,6}\s(?=\P{L}*\p{Sc})/u;

/** How much, how many or when, also in several parts. */
export const isMeasure = (text: string): boolean =>
  (isOneMeasure(text.replace(beforePrice, '')) || isInNumbers(text)) && !phoneNumber.test(text);

const sum = /\p{Sc}/u;

/** What something has cost, or its day, tells it from its namesakes also next week; "5 min" and "09:40" don't. */
export const isLasting = (text: string): boolean => isMeasure(text) && (sum.test(text) || isDay(text));

/** A price has no sign, what was paid has one. */
const booked = /^[-−–+]|\p{Sc}\s?[-−–+]/u;
const mostSums = 2;
/** "Your invoice 8841", but not "until May 2027". */
const number = /\s#?(?!(?:19|20)\d\d$)\d{3,}$/;

/**
 * Whoever is paid or writes again is called the same: it is another payment with another sum and day, and another invoice
 * with another number.
 */
export function isOtherEvent(before: readonly string[], now: readonly string[]): boolean {
  const facts = [...new Set(before.filter(isLasting))];
  const sums = facts.filter(text => sum.test(text));
  // Its day may be "Today" first.
  const telling = sums.some(text => booked.test(text)) ? sums : facts;
  const isPayment =
    sums.length > 0 && sums.length <= mostSums && (telling === sums || facts.length > sums.length);
  if (isPayment && now.some(isLasting) && !telling.some(text => now.includes(text))) return true;
  const withoutNumber = (text: string) => text.replace(number, '');
  const gone = before.filter(text => number.test(text) && !now.includes(text)).map(withoutNumber);
  return now.some(text => number.test(text) && !before.includes(text) && gone.includes(withoutNumber(text)));
}
