/*
 * Checks what a replay does when a page keeps its markup but speaks of something else. Each case
 * is rendered with its first data and recorded, then rendered anew with its second data and
 * replayed. The first group expects that nothing is found, because the element belonged to another
 * entry; the second expects the element in the same place, in part of its cases together with the
 * old and the new name. All cases share the one document body, so they have to run one after
 * another: a concurrent case would replace the page during a replay.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { record, replay } from './testing/record-and-replay.ts';

// Without arguments replaceChildren leaves the body empty, so no page of one case is still there
// when the next begins.
afterEach(() => document.body.replaceChildren());

/** "…" and "&" stand for what the data says, "Ann|York"; `it` marks the element. */
async function find(html: string, before: string, after: string) {
  // Renders the page for one set of data and returns the marked element. Each call builds new
  // nodes, so an element from an earlier call is no longer in the document, even if the data is
  // the same.
  const show = (data: string) => {
    // Data without a bar, such as "Blue", gives an empty second half; without that default, an "&"
    // in the page would turn into the word "undefined".
    const [first = '', second = ''] = data.split('|');
    // The order matters: "…" is filled first, so an "&" within the first half would be replaced by
    // the second half as well. For the same reason the markup of a case can't use entities such as
    // `&amp;`. A dollar sign in the data needs care, too, as replaceAll reads `$&` and `$$` in a
    // replacement string as patterns.
    const shown = html.replaceAll('…', first).replaceAll('&', second);
    // The link in the header is the same on both pages and lies outside the part that changes. A
    // case that marks a link therefore has at least one other link on its page, which would be a
    // wrong result.
    document.body.innerHTML = `<header><a href="/">Start</a></header><main>${shown}</main>`;
    // Takes the first marked element. A case that forgets the mark fails on the next line with a
    // TypeError, before anything is recorded.
    const it = document.querySelector('[it]')!;
    // The mark has to go before the element is handed out. Otherwise it would be on the page
    // during recording and replay, as an attribute that sets the wanted element apart from all
    // others.
    it.removeAttribute('it');
    return it;
  };
  // The first page has to be recorded before the second is shown, since that one throws the
  // recorded element out of the document. From here on only the descriptor links the two pages.
  const descriptor = record(show(before));
  // Shown before the replay, which gets no element and has to search the page that stands now.
  // This element serves for the comparison alone.
  const expected = show(after);
  const { foundElement, isHeal, otherName } = await replay(descriptor);
  // The comparison is by identity, so a twin with the same text and class doesn't count as found.
  // foundElement is returned as well, because isFound is false both when nothing was found and
  // when a wrong element was.
  return { isFound: foundElement === expected, foundElement, isHeal, otherName };
}

/**
 * A button with this drawing has no text, label or tooltip. Cases insert it into their markup
 * before the data is filled in, so it must contain neither "…" nor "&".
 */
const cross = '<svg viewBox="0 0 24 24"><path d="M18 6L6 18M6 6l12 12" stroke="red"/></svg>';

/**
 * The first entry becomes the title of the test. The last two are data for the same markup, so the
 * pages differ only in what is filled in.
 */
type Case = [page: string, html: string, before: string, after: string];

// Here the element stands where it stood, but what it acts on has changed. With one row there is
// no neighbour to compare it with, so only the changed data can tell that the recorded entry is
// gone.
describe('The only row of a list is not taken for another one:', () => {
  // The data that changes may stand beside the element, as the card number 4242 that becomes 0341,
  // or in a field's value. It may also be part of the element: the button "Order 5032 is on its
  // way" becomes "Order 5042 is on its way", and the link `/tasks/1044` becomes `/tasks/1052`.
  // Several cases repeat an idea without one of its signs, such as a list class, a headline tag or
  // an English word, so that no single sign has to be there for the entry to be told apart.
  const cases: Case[] = [
    [
      'a key',
      '<div class="api-keys"><div class="api-key"><code>…</code><button it>Test</button></div></div>',
      'ci-server',
      'laptop',
    ],
    [
      'a coupon below the title of the cart',
      '<div><h2>Total</h2><p><span>Code …</span> <button it>Remove</button></p></div>',
      'SPRING',
      'WELCOME',
    ],
    [
      'a credit card',
      '<div><div class="pm"><span>Visa</span> <span>•••• …</span> <button it>Delete</button></div></div>',
      '4242',
      '0341',
    ],
    [
      'a person in a table without a separate head',
      '<table><tr><th>Name</th><th></th></tr><tr><td>…</td><td><button it>Edit</button></td></tr></table>',
      'Ann Bell',
      'Hugo Weiss',
    ],
    [
      'an order that only its number names',
      '<div class="orders"><div class="order">#… <button it>Pack</button></div></div>',
      '10481',
      '10977',
    ],
    [
      'a file between links',
      '<ul><li><span>…</span> <a href="#">View</a> <a href="#" it>Share</a></li></ul>',
      'offer.pdf',
      'photo.png',
    ],
    [
      'a device in boxes that nothing marks',
      '<h2>Signed in on</h2><div><div><b>…</b> <small>&</small></div><button it>Let it go</button></div>',
      'MacBook Air|2 May',
      'Pixel 8|9 June',
    ],
    [
      'a subscription in one of several sections',
      `<section><h2>Subscriptions</h2><div>… <i>&</i> <button it>Manage</button></div></section>
      <section><h2>Address</h2><p>4 Mill Lane</p></section>`,
      'Audio books|€ 9.99',
      'Video plus|€ 12.99',
    ],
    [
      'a lent book in another language',
      '<div><span>…</span><span>&</span><button it>返却する</button></div>',
      '雪国|1月12日',
      '坊っちゃん|1月20日',
    ],
    [
      'somebody whose name is written in a field',
      '<div><input value="…" aria-label="Name"> <button it>Strike out</button></div>',
      'Ann Bell',
      'Hugo Weiss',
    ],
    [
      'a mail below a headline that says the same each day',
      '<div><h2>Held back</h2><dl><dt>From</dt><dd>…</dd></dl><button it>Release</button></div>',
      'Ann Bell',
      'Hugo Weiss',
    ],
    [
      'whoever asks in a sentence',
      '<div><p>… asks for your shift on &.</p><button it>Agree</button> <button>Ignore</button></div>',
      'Ann|Friday',
      'Hugo|Sunday',
    ],
    [
      'a medicine to tick, which its maker calls as any other',
      '<label><input type="checkbox" name="medicine" it> <span>…</span> <small>&</small></label>',
      'Ramipril 5 mg|100 tablets',
      'Metformin 500 mg|50 tablets',
    ],
    [
      'a mail about another order',
      '<ul><li><button it>Order … is on its way</button></li></ul>',
      '5032',
      '5042',
    ],
    [
      'a gift whose tick has no name',
      '<div><input type="checkbox" it><span>…</span> <small>&</small></div>',
      'Wool scarf|for Ida',
      'Tea pot|for Per',
    ],
    [
      'a phone in a sentence of its own, whose cross is only drawn',
      `<div><span>…</span> <small>since &</small><button it>${cross}</button></div>`,
      'Tablet in the kitchen|May 2025',
      'Phone of the twins|June 2026',
    ],
    [
      'a plot whose page has elements of its own for its list',
      '<plot-list><plot-card><b>…</b><i>&</i><button it>Terminate lease</button></plot-card></plot-list>',
      'By the pond|120 m²',
      'By the gate|90 m²',
    ],
    [
      'a device whose button says with what it is done',
      '<div><h2>Where you are signed in</h2><p>…</p> <small>&</small> <button it>Sign out device</button></div>',
      'Firefox on Linux|2 May',
      'Safari on iPhone|9 June',
    ],
    [
      'a child whom the title of its part names',
      '<article><h2>…</h2><p>&</p><button it>Report ill</button></article>',
      'Mila Brenner|Class 2a',
      'Jonas Brenner|Class 4c',
    ],
    [
      'whoever is shown in a drawer',
      '<div style="position: fixed; right: 0"><h2>…</h2><p>&</p><button>Close</button> <button it>Delete</button></div>',
      'Ann Bell|Nurse',
      'Hugo Weiss|Porter',
    ],
    [
      'a ticket in more than a few small letters',
      '<div><h3>…</h3><p>&</p><button it>Mark as solved</button></div>',
      'Lamp in the stairway|3 days',
      'Door of the cellar|2 hours',
    ],
    [
      'an applicant, of whom nothing is said in numbers',
      '<div><h4>…</h4><p>&</p><p>Leeds</p><button it>Shortlist</button></div>',
      'Kay Garland|Baker',
      'Hugo Weiss|Driver',
    ],
    [
      'a task whose link leads to its number',
      '<div><h2>Tasks</h2><p>…</p><a href="/tasks/&" it>Details</a></div>',
      'Call the bank|1044',
      'Renew the licence|1052',
    ],
    [
      'a sheet of exercises that is due on a day',
      '<div><h5>…</h5><p>due on &</p><button it>Hand in</button></div>',
      'Essay on rivers|Friday',
      'Hard sums|Monday',
    ],
    [
      'somebody whom only an icon thanks',
      '<div><b>…</b><p>&</p><button it><svg viewBox="0 0 24 24"><path d="M3 8l9 13 9-13z"/></svg></button></div>',
      'Ida Holm|watered your plants',
      'Ole Lund|took your parcel',
    ],
    [
      'an invitation below a headline that would stand above any',
      '<div><h3>Invitation</h3><p>…</p><i>&</i> <button it>Accept</button></div>',
      'Book club North|3 May',
      'Chess friends|9 June',
    ],
    [
      'an invitation below a word that is no headline',
      '<div><span>Invitation</span><p>…</p><p>&</p><button it>Join</button></div>',
      'Book club North|Friday',
      'Chess friends|Monday',
    ],
    [
      'a tool that is written larger than what was done with it',
      '<div><p style="font-size: 11px">Borrowed</p><p style="font-size: 20px">…</p><p>&</p><button it>Return</button></div>',
      'Long ladder|2 May',
      'Large drill|9 June',
    ],
    [
      'a lesson below a line that is no headline',
      '<div><p>Your Next Lesson</p><div>…</div><div>&</div><button it>Cancel</button></div>',
      'Guitar with Kay|Tuesday, 17:00',
      'Singing with Hugo|Tuesday, 17:00',
    ],
    [
      'a visit that is called off in a language of which we know no words',
      '<div><strong>Uw afspraak</strong><div>…</div><div>&</div><button class="btn btn-danger" it>Afzeggen</button></div>',
      'Tandarts Bakker|kamer 2',
      'Huisarts Visser|kamer 2',
    ],
    [
      'a numbered thing, of which a fault is told',
      '<div><b>…</b> <i>&</i> <button it>Report a fault</button></div>',
      'Scooter 4417|62 %',
      'Bike 9020|48 %',
    ],
    [
      'a phone whose link shows a bin, whatever language that speaks',
      '<div><b>…</b> <i>&</i> <a href="/unlink" it><svg class="icon-trash"></svg> Odłącz</a></div>',
      'Telefon Anny|2 maja',
      'Laptop Piotra|9 czerwca',
    ],
    [
      'who was deleted, and may come back',
      '<div role="status"><span>… was deleted</span> <button it>Undo</button></div>',
      'Kay',
      'Hugo',
    ],
    [
      'whom a question names before somebody is removed',
      '<div role="dialog"><h2>Remove from team</h2><p>Do you want to remove …?</p><button>Cancel</button> <button it>Remove</button></div>',
      'Lena Fischer',
      'Omar Haddad',
    ],
    [
      'whose watch is to be forgotten, as the question says, too',
      '<div role="dialog"><p>Forget …’s watch?</p><button>Keep</button> <button it>Forget</button></div>',
      'Omar',
      'Nila',
    ],
    ['a filter', '<p>Colour: <span>… <button it>✕</button></span></p>', 'Blue', 'Green'],
  ];
  test.each(cases)('%s', async (_page, html, before, after) => {
    // Asks for no element at all. Expecting isFound to be false would not do, as that also holds
    // when another button of the page was taken, for instance "Ignore" beside "Agree".
    expect((await find(html, before, after)).foundElement).toBeUndefined();
    // The counterpart with unchanged data: the page is built anew and its element has to be found
    // without healing. It keeps the expectation above from being met by a page on which the
    // element can't be found in the first place. toMatchObject compares just the keys named here.
    expect(await find(html, before, before)).toMatchObject({ isFound: true, isHeal: false });
  });
});

// The reverse of the group above: the data changes in the same way, yet the element still does
// what it did, so refusing it would be the mistake.
describe('What is no list is found whatever it is about,', () => {
  // Some cases are near twins of refused ones and show where the border runs. In the drawer of Ann
  // Bell, "Delete" is refused once it shows Hugo Weiss, but the cross that closes the drawer is
  // found. Removing Lena Fischer is not carried over to Omar Haddad, whereas "Delete user 1204?"
  // may become "Delete user 1377?". The case with two arrows has two buttons of the same class and
  // text, so only the second of them counts as found.
  const same: Case[] = [
    ['a product', '<h1>…</h1><p>€ 79</p><button it>Add to cart</button>', 'Oak shelf', 'Pine table'],
    [
      'a club with another plan',
      '<div><b>Northgym</b><p>… plan</p><p>&</p><button it>Pause</button></div>',
      'Silver|€ 29',
      'Gold|€ 39',
    ],
    [
      'a drawer that is closed',
      `<div style="position: fixed; right: 0"><h2>…</h2><button it>${cross}</button><p>&</p></div>`,
      'Ann Bell|Nurse',
      'Hugo Weiss|Porter',
    ],
    [
      'a question that is not answered',
      '<div role="dialog"><h2>Remove …?</h2><button it>Cancel</button> <button>Remove</button></div>',
      'Lena Fischer',
      'Omar Haddad',
    ],
    [
      'a question before something is deleted',
      '<div role="dialog"><h2>Delete …?</h2><button it>Delete</button></div>',
      'user 1204',
      'user 1377',
    ],
    [
      'a form',
      '<form><h2>…</h2><input><button type="button" it>Cancel</button></form>',
      'Ann Bell',
      'Hugo Weiss',
    ],
    [
      'how many, how much and when',
      '<div><p>You have … new messages</p><p>Next delivery: &</p><button it>Show</button></div>',
      '3|Tuesday',
      '11|Friday',
    ],
    [
      'a link that leads to all of it',
      '<div><h3>…</h3><p>&</p><a href="/films" it>Browse all films</a></div>',
      'The Long Road|Drama',
      'Two Owls|Comedy',
    ],
    [
      'what is done with all that stands above it',
      '<section><p class="news">…</p><p class="news">&</p><button it>Settle up</button></section>',
      'Ole paid for cleaning things|Mia paid for the internet',
      'You paid for electricity|Ole paid for coffee',
    ],
    [
      'a form that sends all that stands above it',
      '<form><div><b>…</b><i>€ 12</i></div><div><b>&</b><i>€ 9</i></div><button it>Checkout</button></form>',
      'Blue mug|Red plate',
      'Garden chair|Lamp',
    ],
    [
      'one of two arrows beside a date',
      '<p><button class="go">‹</button><b>…</b><button class="go" it>‹</button></p><p>&</p>',
      'Saturday, 2 January|Porridge',
      'Thursday, 7 January|Nothing yet',
    ],
  ];
  test.each(same)('without a word: %s', async (_page, html, before, after) => {
    // Both keys matter: the element has to be the very one marked on the second page, and it has
    // to be found without counting as healed, although the text around it is new.
    expect(await find(html, before, after)).toMatchObject({ isFound: true, isHeal: false });
  });

  // In these cases the element is found and the result also says what the page was about before
  // and is about now. The first half of the data has to be that name, wherever it stands: the
  // teaser has "Open until 17:00" above its title, but "Winter birds" is expected. The word on the
  // button doesn't decide alone. "Accept" below "Best offer" is found here, while the same markup
  // below "Invitation" is refused in the first group.
  const renamed: Case[] = [
    ['who is logged in', '<div><b>…</b> <button it>Log out</button></div>', 'Ann Bell', 'Hugo Weiss'],
    [
      'a step of several',
      '<section><h2>…</h2><button>Back</button><button it>Next</button></section>',
      'Your address',
      'Your wishes',
    ],
    [
      'a greeting',
      '<div><p>…</p><p>& points</p><button it>Use them</button></div>',
      'Good morning, Kay|120',
      'Good morning, Hugo|40',
    ],
    [
      'a greeting in another language',
      '<div><p>…</p><p>& points</p><button it>Utiliser</button></div>',
      'Bonjour Kay|120',
      'Bonsoir Hugo|40',
    ],
    [
      'what is on today',
      '<div><h3>…</h3><p>&</p><button it>Remind me</button></div>',
      'Tomorrow: paper|7:00',
      'Today: glass|6:30',
    ],
    [
      'an order that each run of a test places anew',
      '<div><strong>…</strong> <span>&</span> <button it>Go on shopping</button></div>',
      'Order 1052|€ 24.00',
      'Order 1188|€ 61.50',
    ],
    [
      'a table that is served',
      '<div><h4>…</h4><p>&</p><button it>Served</button></div>',
      'Table 4|2 coffees',
      'Table 9|1 tea',
    ],
    [
      'what is on today, in another language',
      '<div><h3>…</h3><p>&</p><button it>Zgłoś problem</button></div>',
      'Jutro: papier|7:00',
      'Piątek: plastik|6:30',
    ],
    [
      'what has nothing to do with a problem yet',
      '<div><h3>Waste</h3><p>…</p><i>&</i><button it>Report a problem</button></div>',
      'Paper|Monday',
      'Glass|Thursday',
    ],
    [
      'the news',
      '<section><h3>…</h3><small>&</small><button it>Read on</button></section>',
      'The bridge is closed|2 May',
      'A new pool has opened in York|3 May',
    ],
    [
      'an offer below a headline that may be a name',
      '<div><h3>Best offer</h3><p>…</p><i>&</i> <button it>Accept</button></div>',
      'Ann Bell|€ 120',
      'Hugo Weiss|€ 95',
    ],
    [
      'the work of somebody whom the headline names',
      '<div><h3>Kay Garland</h3><p>…</p><i>&</i> <button it>Remove</button></div>',
      'Driver|York',
      'Cook|Leeds',
    ],
    [
      'a teaser with a line above its title',
      '<section><p>&</p><h2>…</h2><p>Mill Lane 3</p><button it>Tickets</button></section>',
      'Winter birds|Open until 17:00',
      'The sea in glass|Closed today',
    ],
    [
      'whom a table names beside a label',
      '<div><h2>Patient</h2><table><tr><td>Name</td><td>…</td></tr><tr><td>Room</td><td>&</td></tr></table><button it>Show chart</button></div>',
      'Kay Garland|12',
      'Hugo Weiss|14',
    ],
    [
      'a button that says itself with what',
      '<div><b>…</b> <i>&</i> <button it>Start practising</button></div>',
      'Rain|14 days',
      'Bridge|2 days',
    ],
    [
      'a card that is in no list',
      '<div class="weather-card"><h3>…</h3><p>&</p><button it>Refresh</button></div>',
      'York|12 °C',
      'Leeds|3 °C',
    ],
    [
      'a hint that is closed',
      `<div><p>…</p><button it>${cross}</button></div>`,
      'Dark mode is here',
      'Invite your whole team',
    ],
    [
      'what is only looked at',
      '<div><b>…</b> <i>&</i> <button it>Watch</button></div>',
      'The Long Road|2:10',
      'Two Owls|1:40',
    ],
    [
      'what is heard in a language with verbs of its own',
      '<div><b>…</b> <i>&</i> <button it>Luister live</button></div>',
      'Jazz in de nacht|20:00',
      'Nieuws van vandaag|8:00',
    ],
    [
      'what is bought where no blanks stand between words',
      '<div><b>…</b> <i>&</i> <button it>今すぐ購入</button></div>',
      '青いランプ|¥3,900',
      'ガーデンチェア|¥12,000',
    ],
    [
      'a link in any language that leads where it did',
      '<div><b>…</b> <i>&</i> <a href="/menu" it>Weekmenu</a></div>',
      'Erwtensoep|€ 6,50',
      'Pasta met zalm|€ 8,00',
    ],
    [
      'a song that is played, as only an icon says',
      '<div><b>…</b> <i>&</i> <button it><svg class="icon-play"></svg> Poslouchat</button></div>',
      'Dlouhá cesta|2:10',
      'Noční déšť|1:40',
    ],
    [
      'whom a part of the page names under its title',
      '<div><h3>Your next appointment</h3><b>…</b> <i>&</i> <button it>Show the way</button></div>',
      'Dr Weiss|2 May',
      'Prof Lind|9 June',
    ],
  ];
  test.each(renamed)('and told where it has another name: %s', async (_page, html, before, after) => {
    // isHeal is left out, so these cases say nothing about whether the find counts as healed.
    const { isFound, otherName } = await find(html, before, after);
    // The names are cut from the data at the bar: "Ann Bell|€ 120" and "Hugo Weiss|€ 95" give `{
    // before: 'Ann Bell', now: 'Hugo Weiss' }`. Data without a bar is the name as a whole.
    // Comparing both values in one array shows them together when a case fails, so a missing
    // element can be told from a wrong name.
    expect([isFound, otherName]).toEqual([true, { before: before.split('|')[0], now: after.split('|')[0] }]);
  });
});
