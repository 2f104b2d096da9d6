import type { PrimarySelectors } from '../../model/page/index.ts';
import type { QueryRequest } from './contract.ts';
import { selectorEngine } from './selector-engine.ts';

const pollPeriodMs = 50;

/** All that the user's query matches, once anything does. A query that the browser cannot read fails. */
export async function query({ selectors, timeoutMs }: QueryRequest): Promise<Element[]> {
  for (const until = performance.now() + timeoutMs; ; ) {
    const found = selectAll(selectors);
    if (found.length || performance.now() >= until) return found;
    await new Promise(resolve => setTimeout(resolve, pollPeriodMs));
  }
}

/** CSS also looks into open shadow roots. */
function selectAll({ css_query, xpath, value }: PrimarySelectors): Element[] {
  const { parseSelector, querySelectorAll } = selectorEngine();
  const text = value || css_query || xpath || '';
  return querySelectorAll({ ...parseSelector(text), kind: css_query ? 'css' : 'xpath' }, document);
}

export function pick(found: Element[], which: QueryRequest['which']): Element | undefined {
  if (which === 'last') return found.at(-1);
  if (which !== 'any') return found[0];
  return found.find(element => element.checkVisibility?.()) ?? found[0];
}
