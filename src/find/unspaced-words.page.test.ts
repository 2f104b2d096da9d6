/*
 * Checks that elements with names written without spaces, Japanese and Thai, are found again by
 * those names. Both tests record an element on one page, look for it on a second where its name
 * stayed or is written a little differently, and then on a third where only others are left and
 * nothing may be found.
 */
import { afterEach, expect, test } from 'vitest';
import { type ListKind, showList } from './testing/lists.ts';
import { record, replay } from './testing/record-and-replay.ts';

afterEach(() => document.body.replaceChildren());

/**
 * Hands back the second button, so the name in question stands between two that stay the same.
 */
const showButtons = (names: readonly string[]) => {
  document.body.innerHTML = names.map(name => `<button>${name}</button>`).join('');
  return document.querySelectorAll('button')[1]!;
};

test.each([
  ['a word more', 'サーバーを開く', 'サーバー一覧を開く', 'ユーザーを開く'],
  ['another way to write it', 'ユーザーを招待', 'ユーザを招待', 'サーバを招待'],
  ['wider letters', 'ﾃﾞｰﾀを見る', 'データを見る', 'ページを見る'],
  ['a longer word of the same letters', 'ファイル', 'ファイル', 'プロファイル'],
  ['the same letters the other way round', '会社', '会社', '社会'],
  ['Thai', 'บันทึกข้อมูล', 'บันทึกข้อมูลทั้งหมด', 'ลบข้อมูล'],
])('Names without spaces are compared by their words: %s', async (_, name, there, other) => {
  const descriptor = record(showButtons(['戻る', name, 'メニュー']));
  const expected = showButtons(['戻る', there, 'メニュー']);
  expect((await replay(descriptor)).foundElement).toBe(expected);
  showButtons(['戻る', other, 'メニュー']);
  expect((await replay(descriptor)).foundElement).toBeUndefined();
});

/**
 * The starred row is 大阪. In `there` it moves from second to third, in narrow letters and with the
 * other kind; `gone` lacks it.
 */
const servers: ListKind = {
  list: '<table><tr><th>サーバー</th><th>種類</th><th></th></tr>…</table>',
  row: '<tr><td>$1</td><td>$2</td><td><button $it>削除</button></td></tr>',
  before: ['サーバー東京|本番', '*サーバー大阪|本番', 'サーバー京都|試験'],
  there: ['ｻｰﾊﾞｰ福岡|本番', 'ｻｰﾊﾞｰ京都|本番', '*ｻｰﾊﾞｰ大阪|試験', 'ｻｰﾊﾞｰ東京|本番'],
  gone: ['サーバー東京|本番', 'サーバー福岡|本番', 'サーバー京都|試験'],
};

test.each([
  ['now', {}],
  ['when the long sound mark began a word', { own_row: '2/3 サ ーバー大阪,', own_section: 'ーバー大阪' }],
  ['beside other things', { own_row: undefined, own_section: undefined, stands_by: 'サ ーバー大阪' }],
])('Rows are known by names without spaces, as they were recorded %s', async (_, signs) => {
  const descriptor = record(showList(servers, servers.before)!);
  // `Object.assign` copies undefined as well, so the last case wipes both recorded signs and
  // leaves `stands_by`.
  Object.assign(descriptor.selector, signs);
  const expected = showList(servers, servers.there);
  expect((await replay(descriptor)).foundElement).toBe(expected);
  showList(servers, servers.gone);
  expect((await replay(descriptor)).foundElement).toBeUndefined();
});
