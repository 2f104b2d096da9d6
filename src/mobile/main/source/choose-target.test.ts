import { expect, test } from 'vitest';
import { parsePageSource } from '../../../execution/mobile/page-source.ts';
import { withoutCovered } from '../../shared/covered.ts';
import { chooseTarget, getSourceMetricsFromChosenTarget } from './choose-target.ts';
import { elementsAt } from './identify-element.ts';

const screen = { width: 100, height: 200 };
const at = (x: number, y: number) => ({ xPercent: x / screen.width, yPercent: y / screen.height });

const iosSource = `<AppiumAUT><XCUIElementTypeApplication x="0" y="0" width="100" height="200">
  <XCUIElementTypeOther x="0" y="0" width="100" height="20">
    <XCUIElementTypeStaticText name="Title" x="0" y="0" width="50" height="30"/>
    <XCUIElementTypeImage x="60" y="0" width="10" height="10"/>
  </XCUIElementTypeOther>
  <XCUIElementTypeOther x="0" y="40" width="100" height="20">
    <XCUIElementTypeStaticText label="One" x="0" y="40" width="50" height="20"/>
    <XCUIElementTypeStaticText label="Two" x="50" y="40" width="50" height="20"/>
  </XCUIElementTypeOther>
  <XCUIElementTypeOther name="Vertical scroll bar, 2 pages" x="90" y="0" width="5" height="200"/>
</XCUIElementTypeApplication></AppiumAUT>`;

test('on iOS a bare container stands for the one text in it, and a scroll bar for nothing', () => {
  const elements = parsePageSource(iosSource);
  const [app, bar, title, , row] = Object.values(elements);
  expect(title).toMatchObject({ xpath: expect.stringMatching(/^\/XCUIElementTypeApplication/), width: 50 });
  const choose = (...candidates: any[]) => chooseTarget(candidates, 'ios', elements);
  expect(choose(app, bar)).toBe(title);
  expect(choose(app, row)).toBe(row);
  expect(chooseTarget([app!, bar!], 'iOS', elements)).toBe(bar);
  const scrollBar = Object.values(elements).at(-1)!;
  expect(choose(app, scrollBar)).toBe(app);
  expect(() => choose(scrollBar)).toThrow('Adjusted possible targets array is empty');

  expect(getSourceMetricsFromChosenTarget(title!, elements)).toMatchObject({
    isElementWithinParentsBounds: false,
    elementNotWithinBounds: JSON.stringify(title),
    parentNotWithinBounds: JSON.stringify(bar),
    elementType: 'XCUIElementTypeStaticText',
    parentElementType: 'XCUIElementTypeOther',
  });
});

test('on Android, sizes are numbers; a button that floats over a list takes the finger', () => {
  const elements = parsePageSource(`<hierarchy><a.ListView bounds="[0,0][100,200]">
    <a.TextView text="Row" bounds="[0,150][9,160]"/>
    <a.TextView text="Wide" bounds="[0,150][80,160]"/>
  </a.ListView><a.Button text="New" clickable="true" bounds="[0,140][100,180]"/></hierarchy>`);
  const under = elementsAt(at(5, 155), screen, elements);
  expect(chooseTarget(under, 'android', elements).text).toBe('Row');
  expect(under).toHaveLength(4);
  expect(withoutCovered(under, elements).map(({ text }) => text)).toEqual(['New']);
  expect(withoutCovered(elementsAt(at(5, 20), screen, elements), elements)).toHaveLength(1);
});
