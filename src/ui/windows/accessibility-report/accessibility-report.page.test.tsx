/*
 * Renders the report page on a trainer store that was filled through its own actions, then presses
 * the filters and cards and reads the texts from the document. One set of results serves all
 * tests, in English and in Japanese, and the page is itself checked with axe-core.
 */
import type { AxeResults } from 'axe-core';
import axe from 'axe-core';
import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import { expect, test, vi } from 'vitest';
import { click } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { setAccessibilityResults } from '../../../trainer/store/actions/accessibility.ts';
import { createTrainerStore } from '../../../trainer/store/create-store.ts';
import { LocalRunStatus, setLocalRunStatus } from '../../../trainer/store/slices/output.ts';
import { AccessibilityReportPage } from './accessibility-report-page.tsx';
import type { CheckResults, Impact, RuleResult } from './check-results.ts';

/**
 * Without an impact the key is left out altogether, as in a rule that says nothing of its weight.
 */
const rule = (help: string, impact?: Impact, more: Partial<RuleResult> = {}): RuleResult => ({
  id: help,
  help,
  ...(impact && { impact }),
  ...more,
});
const rules = (count: number, name: string) =>
  Array.from({ length: count }, (_, at) => rule(`${name} ${at}`));

/**
 * Stores the results as report "c" of run "r", which the default path asks for. Another path leads
 * to a report that is not there.
 */
async function showReport(results: CheckResults, language = 'en', path = '/accessibility/r/c') {
  const store = createTrainerStore();
  store.dispatch(setLocalRunStatus('r', LocalRunStatus.Running, true));
  store.dispatch(setAccessibilityResults('c', results, 'r', 0));
  const place = await show(
    <Provider store={store as never}>
      <Routes location={path}>
        <Route path="/accessibility/:runId/:reportId" element={<AccessibilityReportPage />} />
      </Routes>
    </Provider>,
    language,
  );
  // A function, because each press on a filter changes the list.
  return { place, titles: () => [...place.querySelectorAll('li h2')].map(title => title.textContent) };
}

/**
 * 8 passed and 2 violated make 10 completed, hence 80%. With 3 incomplete and 1 inapplicable, 14
 * were attempted.
 */
const found: CheckResults = {
  url: 'http://shop.localhost/',
  passes: rules(8, 'passed'),
  violations: [
    rule('Buttons have names', 'minor'),
    rule('Fields have labels', 'critical', {
      id: 'label',
      helpUrl: 'https://help.example/label',
      nodes: [
        { html: '<input name="<b>due</b>">', any: [{ id: 'explicit-label', message: 'Give it a label' }] },
      ],
    }),
  ],
  incomplete: rules(3, 'unsure'),
  inapplicable: rules(1, 'elsewhere'),
};

test('the share of passed checks, and the gravest results first', async () => {
  const { place, titles } = await showReport(found);
  const summary = place.querySelector('header')!.textContent;
  expect(summary).toContain('80% passed');
  expect(summary).toContain('14 checks attempted');
  expect(summary).toContain('10 completed');
  // The minor rule comes first in the data, so this order is the work of the filter.
  expect(titles()).toEqual(['Fields have labels', 'Buttons have names']);

  await click(place.querySelector('li h2')!);
  // The tags inside the attribute must come out as text, not as elements.
  await vi.waitFor(() => expect(place.querySelector('code')?.textContent).toBe('<input name="<b>due</b>">'));
  expect(place.querySelector('a')!.href).toBe('https://help.example/label');
  // The first two presses switch groups off, the third switches one on.
  for (const name of ['Critical 1', 'Minor 1', 'Check by hand 3']) await click(name);
  expect(titles()).toEqual(['unsure 0', 'unsure 1', 'unsure 2']);
  await click('Check by hand 3');
  // These two were pressed from the start, though empty. The request to choose appears only once
  // no group is left.
  await click('Serious 0');
  await click('Moderate 0');
  expect(place.textContent).toContain('Choose above which results to show.');
});

test('reports can be read by everybody, in Japanese too', async () => {
  const { place, titles } = await showReport(found, 'ja');
  // The translation is loaded after the first render, so the title changes a little later. It is
  // found by the rule's id, "label".
  await vi.waitFor(() => expect(titles()[0]).toBe('フォーム要素にはラベルがなければなりません'));
  await click(place.querySelector('li h2')!);
  await vi.waitFor(() => expect(place.textContent).toContain('要素に明示的な<label>が存在しません'));
  // The card is open by now, so its details are checked as well.
  const { violations }: AxeResults = await axe.run(place, { rules: { 'heading-order': { enabled: false } } });
  expect(violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))).toEqual([]);
});

test('nothing found, and a report that is gone', async () => {
  const clean = await showReport({ ...found, violations: [] });
  expect(clean.place.textContent).toContain('100% passed');
  expect(clean.place.textContent).toContain('No problems on this page. 3 results are left to check by hand.');
  // The run exists, but holds no report of this name.
  const gone = await showReport(found, 'en', '/accessibility/r/another');
  expect(gone.place.textContent).toContain('This report is no longer here');
});
