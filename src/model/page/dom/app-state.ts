import { type AppStateAttribute, truncateText } from '../index.ts';
import { renderedText } from './element-text.ts';
import { membersOf } from './members.ts';

/** Texts are cut to this many UTF-16 units. */
const MAX_APP_STATE_VALUE_LENGTH = 300;

/** What the page shows at this moment, in nine values. */
export function getAppState(): AppStateAttribute[] {
  const { pathname, search, hash } = location;
  const page = membersOf(document);
  return [
    text('pageTitle', page.title),
    text('urlPathname', pathname),
    text('urlSearch', search),
    text('urlHash', hash),
    count('innerTextLength', page.body ? renderedText(page.body)!.length : 0),
    count('elementCount', page.getElementsByTagName('*').length),
    count('inputCount', page.getElementsByTagName('input').length),
    count('anchorCount', page.getElementsByTagName('a').length),
    count('headingCount', page.querySelectorAll('h1, h2, h3').length),
  ];
}

function text(id: string, value: string): AppStateAttribute {
  return {
    attribute_id: id,
    value_type: 'string',
    found_value: truncateText(value, MAX_APP_STATE_VALUE_LENGTH),
    is_found_value_truncated: value.length > MAX_APP_STATE_VALUE_LENGTH,
  };
}

function count(id: string, value: number): AppStateAttribute {
  return { attribute_id: id, value_type: 'number', found_value: value };
}
