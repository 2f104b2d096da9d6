/*
 * Checks elementToSelector on live markup; the expected boxes need a page that really lays its
 * elements out.
 */
import { expect, test } from 'vitest';
import { elementToSelector } from './element-to-selector.ts';

function read(html: string): ReturnType<typeof elementToSelector> {
  // The fixed wrapper keeps the body's margin out of the coordinates. Its left edge at 10.5 shows
  // the rounding: bounding_x becomes 11.
  document.body.innerHTML = `<div style="position:fixed;left:10.5px;top:20px;width:100px;height:30px">${html}</div>`;
  return elementToSelector(document.body.firstElementChild!.firstElementChild!);
}

test('reads a live element into the record that is stored for it', () => {
  const html = `<button data-testid="ok" value="1" data-a="x" style="all:unset;width:50px">Say "hi"</button>`;
  expect(read(html)).toMatchObject({
    uuid: '',
    tag_name: 'button',
    text: 'Say \\"hi\\"',
    value: '1',
    data_testid: 'ok',
    visible: 'true',
    bounding_x: '11',
    bounding_y: '20',
    xpath: '//html[1]/body[1]/div[1]/button[1]',
    title: document.title,
    url: location.href,
    other_attributes: [{ id: 'data-a', value: 'x', is_truncated: false }],
  });
});

test('never reads what was typed into a password field', () => {
  expect(read('<input type="text" value="joe">').value).toBe('joe');
  // The type in capitals must be recognised too, and the value has to be absent, not merely empty.
  expect(read('<input type="PASSWORD" value="hunter2">')).not.toHaveProperty('value');
});

test('takes a path and an id from its caller, and leaves the page around it out when told', () => {
  // Text that is no path at all shows that the caller's path is stored as given.
  const selector = elementToSelector(document.body, 'no-xpath', 'u', false);
  expect(selector).toMatchObject({ xpath: 'no-xpath', uuid: 'u' });
  expect(selector.app_state).toBeUndefined();
});
