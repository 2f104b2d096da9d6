const wordsOf = (lines: string): string[] => lines.split('\n').flatMap(line => line.trim().split(' '));

/** Of which kind things are, or people: that stays. */
const lasting = new Set(
  wordsOf(`high medium low critical normal important minor major optional required hoch mittel niedrig haute moyenne basse alta media baja
  admin administrator owner editor viewer guest member user manager moderator author contributor`),
);

/** What things are for the time being, or of which kind. In many lists it stands before the name, another in each row. */
const words = new Set([
  ...lasting,
  ...wordsOf(`open opened closed new used draft sent received read unread paid unpaid partly paid free booked reserved confirmed unconfirmed
  pending processing in progress in transit on the way on its way on hold preparing packing packed ready shipped delivered out for delivery
  returned refunded cancelled canceled rejected declined approved accepted submitted waiting queued running started stopped
  paused done to do todo doing finished complete completed incomplete failed passed skipped blocked solved resolved unresolved
  reopened archived deleted published unpublished scheduled expired overdue due late active inactive enabled disabled
  on off online offline away busy available unavailable invisible connected disconnected synced syncing uploading downloading
  sold out in stock out of stock sale sold low stock back soon popular featured bestseller
  urgent info warning error success stable
  public private shared locked unlocked verified unverified pinned muted missed incoming outgoing won lost live
  selected unselected checked unchecked taken occupied missing
  today tomorrow yesterday now
  offen neu entwurf bezahlt unbezahlt versandt unterwegs geliefert zugestellt storniert abgelehnt genehmigt in bearbeitung wartend
  erledigt fertig fehlt vollständig unvollständig aktiv inaktiv gelesen ungelesen gesendet gebucht frei belegt überfällig dringend heute morgen gestern
  ouvert fermé nouveau brouillon payé impayé expédié livré annulé refusé approuvé en cours en attente terminé actif inactif lu non lu
  envoyé réservé libre occupé urgent aujourd'hui demain hier
  abierto abierta cerrado cerrada nuevo nueva borrador pagado pagada pendiente enviado enviada entregado entregada cancelado cancelada
  rechazado aprobado en curso en proceso terminado activo inactivo leído no leído reservado ocupado urgente hoy mañana ayer`),
]);

const japanese =
  /^(新規|新着|未読|既読|完了|未完了|未着手|着手|進行中|処理中|準備中|対応中|作業中|配送中|配達中|発送中|輸送中|使用中|通話中|取り込み中|保留中?|確認中|審査中|公開中?|非公開|下書き|承認|却下|中止|停止中?|失敗|成功|有効|無効|期限切れ|予約|満席|空席|売り切れ|品切れ|在庫(あり|なし|切れ)|セール|高|中|低|至急|緊急|重要|通常|オンライン|オフライン|退席中|管理者|編集者|閲覧者|所有者|ゲスト|メンバー|今日|明日|昨日|オン|オフ|未\S{1,3}|\S{1,4}済み?|\S{1,4}待ち)$/u;

/** Only with others: "Out for delivery" is a condition, "Delivery" is what has one. */
const things = new Set(
  'delivery stock way progress transit hold bearbeitung cours attente curso proceso'.split(' '),
);

/** Whether it says how something is, and not who or what it is. */
export const isCondition = (text: string): boolean =>
  japanese.test(text) ||
  (!things.has(text.toLowerCase()) &&
    text
      .toLowerCase()
      .split(/[\s-]+/)
      .every(word => words.has(word)));

/** Whether it will be otherwise some day: "Packed", but not "Administrator". */
export const isPassing = (text: string): boolean => isCondition(text) && !lasting.has(text.toLowerCase());

const loading =
  /^(?:loading|please wait|wird geladen|lädt|chargement|cargando|caricamento|laden|読み込み中|ロード中)(?:[\s\p{L}]{0,30})(?:…|\.{3})?$/iu;

/** Whether more is to come in its place. */
export const saysLoading = (text: string): boolean => loading.test(text.trim());

/** What was done or written, in lists of all sorts of it. */
const kinds = new Set(
  wordsOf(`note call email mail letter meeting task event visit comment message reminder payment refund invoice receipt credit debit transfer
  deposit withdrawal expense income document photo image video bug feature question request incident
  notiz anruf termin aufgabe besuch kommentar nachricht erinnerung zahlung rechnung gutschrift überweisung einzahlung auszahlung
  appel courriel réunion tâche visite commentaire rappel paiement facture avoir virement
  nota llamada correo reunión tarea visita comentario recordatorio pago factura transferencia`),
);

export const isKind = (text: string): boolean => kinds.has(text.toLowerCase());
