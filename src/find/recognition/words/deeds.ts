import { once } from '../../selectors/once.ts';

/**
 * What buttons say in the languages of most pages, a line for each; "*" stands for any ending. Of two words the one that says
 * most is here: "Jetzt anhören" and "Kup teraz" are known by "anhören" and "kup".
 */
const deeds = {
  /** Who takes something away has to know what. */
  'takes away': `
    delete remove cancel revoke withdraw release discard disconnect unlink unpair unsubscribe unblock unlock end stop give terminate
    block forget throw unfollow mute erase
    löschen entfernen stornieren kündigen beenden widerrufen entziehen freigeben trennen absagen abbestellen blockieren wegwerfen verwerfen
    supprimer effacer retirer annuler résilier révoquer rendre dissocier bloquer oublier jeter
    eliminar borrar quitar cancelar anular revocar retirar desvincular bloquear descartar
    elimina cancella rimuovi annulla revoca disdici scollega blocca scarta
    verwijder* annuleer annuleren opzeggen intrekken ontkoppel* afzeggen beëindigen
    excluir apagar remover desconectar
    usuń usunąć anuluj odwołaj odłącz cofnij rozłącz
    radera avboka avbeställ återkalla avsluta slet slett fjern annuller afmeld afbestil avbestill
    poista peruuta irtisano katkaise
    smazat odstranit zrušit odebrat odpojit odstrániť zrušiť
    törlés törlöm lemondás lemondom visszavonás eltávolítás
    sil kaldır iptal
    удал* отмен* отозвать убрать отключить видал* скасувати прибрати
    διαγραφή ακύρωση κατάργηση șterge anulează
    حذف إزالة إلغاء מחק מחיקה הסר ביטול हटाएं हटाएँ रद्द
    削除 取り消 キャンセル 解約 解除 返却 删除 刪除 移除 取消 解绑 삭제* 취소* 해제* 제거*
    xóa xoá hủy hapus batalkan ลบ ยกเลิก`,
  /** Who answers somebody has to know whom. */
  answers: `
    no not ignore accept agree approve confirm allow authorise authorize reject decline deny refuse
    nein nicht annehmen zustimmen genehmigen bestätigen erlauben ablehnen
    accepter approuver confirmer autoriser refuser
    aceptar aprobar confirmar autorizar rechazar
    accetta approva conferma autorizza rifiuta
    accepteren goedkeuren bevestigen toestaan afwijzen weigeren
    aceitar aprovar rejeitar recusar
    akceptuj zaakceptuj zatwierdź potwierdź zezwól odrzuć odmów
    godkänn acceptera bekräfta tillåt avslå avvisa godkend godkjenn accepter afvis avvis
    hyväksy vahvista salli hylkää
    přijmout schválit potvrdit povolit odmítnout zamítnout prijať schváliť
    elfogadás elfogadom jóváhagyás megerősítés elutasítás
    kabul onayla reddet
    принять одобрить подтвердить разрешить отклонить прийняти схвалити підтвердити відхилити
    αποδοχή έγκριση απόρριψη acceptă aprobă respinge
    قبول موافقة رفض אישור אשר דחה स्वीकार अस्वीकार
    承認 承諾 同意 許可 却下 拒否 接受 批准 确认 拒绝 승인* 수락* 거절*
    chấp duyệt terima setujui tolak ยอมรับ อนุมัติ ปฏิเสธ`,
  /** Who only looks at something does nothing to it, whatever else looks like a row. */
  'looks at': `
    open show view see read watch play pause listen hear details more next previous later today tomorrow refresh discover explore browse learn
    öffnen anzeigen ansehen anschauen anhören hören lesen weiterlesen mehr entdecken abspielen reinhören erfahren zum zur
    ouvrir afficher voir regarder lire écouter découvrir consulter savoir
    abrir ver mirar escuchar leer más descubrir saber
    apri mostra vedi guarda leggi ascolta scopri altro
    openen toon bekijk* lees lezen luister* beluister* meer ontdek* naar
    ler ouvir assistir mostrar saiba descubra
    otwórz pokaż zobacz czytaj przeczytaj słuchaj posłuchaj oglądaj obejrzyj więcej odkryj
    öppna visa mer mere läs lyssna titta upptäck åbn læs lyt åpne lytt oppdag
    avaa näytä katso lue kuuntele lisää
    otevřít zobrazit přečíst číst poslouchat poslechnout přehrát více otvoriť zobraziť
    megnyitás megnézem olvasás elolvasom hallgatás meghallgatom tovább
    göster izle dinle keşfet oku
    открыть показать смотреть посмотреть читать слушать послушать подробнее відкрити показати дивитися читати слухати детальніше
    άνοιγμα προβολή διαβάστε ακούστε περισσότερα deschide vezi citește ascultă
    فتح عرض شاهد اقرأ استمع المزيد פתח הצג צפה קרא האזן खोलें देखें पढ़ें सुनें
    開く 開ける 見る 見て 見せ 読む 読み 読ん 再生 表示 詳細 詳しく 聴く 聞く 打开 查看 观看 阅读 播放 收听 详情 更多 열기 보기 읽기 듣기 재생* 자세히
    mở xem đọc nghe buka lihat baca dengar* tonton เปิด ดู อ่าน ฟัง`,
  /** Who makes something new, or gets it, does so whatever else is there. Some languages begin with what is done. */
  'gets new': `
    new add create buy get go shop book order start begin try find search write enter subscribe plan invite cook tickets
    neue neuer neues tickets karten
    nouveau nouvelle ajouter créer acheter réserver commander commencer essayer chercher trouver écrire saisir billets
    nuevo nueva añadir crear comprar reservar pedir empezar comenzar probar buscar escribir introducir entradas
    nuovo nuova aggiungi crea compra acquista prenota ordina inizia prova cerca trova scrivi inserisci biglietti
    nieuw nieuwe maak koop boek reserveer bestel probeer zoek vind schrijf kaartjes
    novo nova adicionar criar experimentar escrever ingressos
    nowy nowa nowe dodaj utwórz kup kupuj zarezerwuj zamów rozpocznij zacznij wypróbuj szukaj znajdź napisz bilety
    ny nytt nya lägg skapa köp boka beställ börja starta sök hitta skriv biljetter tilføj opret køb bestil prøv søg legg opprett kjøp bestill søk billetter
    uusi luo osta varaa tilaa aloita kokeile etsi hae kirjoita liput
    nový nová nové přidat vytvořit koupit rezervovat objednat začít vyzkoušet hledat najít napsat vstupenky pridať kúpiť
    új yeni vásárlás megveszem foglalás rendelés keresés jegyek
    новый новая новое добавить создать купить забронировать заказать начать попробовать искать найти написать билеты новий додати створити купити замовити почати квитки
    νέο προσθήκη δημιουργία αγορά κράτηση παραγγελία έναρξη αναζήτηση nou adaugă creează cumpără rezervă comandă începe caută
    جديد إضافة شراء اشتر احجز اطلب ابدأ بحث חדש הוסף צור קנה קנו הזמן הזמינו התחל חפש नया खरीदें बुक खोजें
    新建 添加 创建 购买 预订 订购 开始 搜索
    mua thêm tạo đặt tìm beli tambah buat pesan mulai cari ซื้อ เพิ่ม สร้าง จอง สั่งซื้อ เริ่ม ค้นหา`,
  /** Some end with it. */
  'gets new, said last': `
    hinzufügen anlegen erstellen kaufen buchen bestellen starten beginnen ausprobieren suchen finden schreiben eingeben abonnieren planen einladen kochen
    toevoegen maken kopen boeken reserveren bestellen proberen zoeken schrijven
    hozzáadás létrehozás ekle oluştur al rezervasyon başla dene ara bul yaz जोड़ें खरीदें
    追加 新規 作成 購入 予約する 注文 開始 検索 入力 购买 预订 추가 만들기 구매 예약하기 주문하기 시작 검색`,
  /** Who sends, pays or takes back something has to know what, and to whom. */
  'sends, pays or undoes': `
    send pay transfer donate undo restore senden schicken verschicken zahlen bezahlen überweisen rückgängig wiederherstellen
    envoyer payer virer rétablir enviar pagar transferir deshacer restaurar invia inviare paga bonifico ripristina
    verstuur verzend verzenden versturen betaal betalen overmaken ongedaan herstel desfazer wyślij zapłać przelej cofnij przywróć
    skicka betala ångra återställ sende betal betale fortryd angre lähetä maksa kumoa palauta odeslat zaplatit vrátit odoslať
    küldés fizetés visszavonás gönder öde geri отправить оплатить перевести вернуть восстановить надіслати сплатити повернути
    αποστολή πληρωμή αναίρεση trimite plătește إرسال ادفع تراجع שלח שלם भेजें
    送信 支払 送金 元に戻す 发送 支付 付款 撤销 보내기 결제 실행취소 되돌리기 gửi kirim bayar ส่ง ชำระ`,
  /** With these, a question is answered and nothing is done. */
  cancels: `
    cancel no keep abort abbrechen nein behalten annuler non garder cancelar no mantener annulla no mantieni annuleren nee behouden manter não
    anuluj nie zachowaj avbryt nej annuller behold peruuta ei zrušit ne mégse nem iptal hayır отмена нет скасувати ні ακύρωση όχι anulare nu
    إلغاء لا ביטול לא रद्द नहीं キャンセル いいえ 取消 否 취소 아니요 hủy batal tidak ยกเลิก`,
  /** With these, whatever is asked is done. */
  agrees: `
    yes ok okay sure confirm continue proceed ja bestätigen fortfahren oui confirmer continuer sí confirmar continuar sì conferma continua
    bevestigen doorgaan sim tak potwierdź dalej bekräfta fortsätt bekræft fortsæt kyllä vahvista jatka ano potvrdit pokračovat áno igen megerősítés
    evet onayla devam да подтвердить продолжить так підтвердити ναι συνέχεια da confirmă نعم تأكيد כן אישור हाँ हां
    はい 確認 続行 是 确定 确认 继续 네 예 확인 계속 vâng ya lanjut ใช่ ตกลง`,
  /** Who closes a box leaves alone what is in it. */
  closes: `
    close dismiss hide collapse minimise minimize back schließen ausblenden zuklappen zurück fermer masquer replier retour cerrar ocultar volver
    chiudi nascondi indietro sluiten sluit verberg* terug fechar esconder voltar zamknij ukryj wróć stäng dölj tillbaka luk skjul tilbage lukk tilbake
    sulje piilota takaisin zavřít skrýt zpět zavrieť bezárás elrejtés vissza kapat gizle geri закрыть скрыть назад закрити сховати
    κλείσιμο închide إغلاق إخفاء סגור הסתר बंद 閉じる 閉める 戻る 关闭 關閉 隐藏 返回 닫기 숨기기 뒤로 đóng tutup ปิด`,
} as const;
export type Deed = keyof typeof deeds;

/** Scripts that put no blanks between words. */
const unspaced = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u;

const patternOf = once((deed: Deed): RegExp => {
  const all = deeds[deed].trim().replaceAll('*', '\\p{L}*').split(/\s+/);
  const spaced = all.filter(word => !unspaced.test(word)).join('|');
  const words = `(?<!\\p{L})(?:${spaced})(?!\\p{L})|${all.filter(word => unspaced.test(word)).join('|')}`;
  if (deed === 'gets new') return new RegExp(`^(?:${words})`, 'u');
  return new RegExp(deed === 'gets new, said last' ? `(?:${words})(?:する|하기)?$` : words, 'u');
});

/** In small letters; "İPTAL" has a dot of its own there. */
const toSmall = (text: string): string => text.toLowerCase().replaceAll('i\u0307', 'i');

/** Whether a button that says so does that. */
export const saysDeed = (deed: Deed, text: string): boolean => patternOf(deed).test(toSmall(text));

export const getsNew = (text: string): boolean =>
  saysDeed('gets new', text) || saysDeed('gets new, said last', text);
