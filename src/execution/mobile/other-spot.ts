/*
 * Renames a recorded row by the spot where its occupant stands now. The old spot and the occupant
 * come from the recorded ancestor; the occupant is then looked up on the screen, and wherever a
 * check fails the recording comes back unchanged.
 */
import { saysTakenAway } from '../../find/recognition/rows/lone-names.ts';
import { hasOtherSpot } from '../../find/recognition/rows/places.ts';
import { splitWords } from '../../find/recognition/words/words.ts';
import { fieldsOf, type MobileElementAttributes } from '../../model/page/index.ts';
import type { PageSourceElementsMap } from '../../model/page/page-source.ts';
import type { RowSigns } from './compare-row.ts';
import type { RowReader } from './rows.ts';

/**
 * Who had the place that somebody else has now is looked for where they are: in the only row that tells of them, and of a spot
 * that nobody had.
 */
export function atOtherSpot(
  wanted: MobileElementAttributes,
  elements: PageSourceElementsMap,
  rows: RowReader,
): MobileElementAttributes {
  const { called = [], alsoSaid = [], taken } = fieldsOf(wanted.ancestor) as RowSigns;
  const [[place = ''], [who = '']] = [called, alsoSaid];
  if (!taken || called.length > 1 || !rows.isShown(place) || !rows.isShown(who)) return wanted;
  const saying = Object.values(elements).filter(
    each => !each.vornMetadata.childrenIds.length && rows.textsIn([each]).includes(who),
  );
  // Mentions sharing one parts array count once; with a second row it is unclear who is meant, so
  // no texts are read.
  const [row, another] = new Set(saying.map(each => rows.listedAround(each)[0]?.parts));
  const now = row && !another ? rows.textsIn(row) : [];
  const said = ['text', 'contentDesc', 'label', 'name', 'resourceId'].map(key => wanted[key]).join(' ');
  const isTakenAway = splitWords(said).some(saysTakenAway);
  // With "101" and "102" taken, a guest of "101" now beside "105" gives "105" if hasOtherSpot
  // agrees, but "102" is passed over.
  const spot = now.find(text => !taken.includes(text) && hasOtherSpot(who, place, text, isTakenAway));
  if (!spot || now.includes(place)) return wanted;
  // A copy, so the recording itself keeps its old spot.
  return { ...wanted, ancestor: { ...fieldsOf(wanted.ancestor), called: [spot] } };
}
