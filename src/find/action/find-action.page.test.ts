/*
 * Runs whole finds against a small page and looks at what comes out: the result, its digest, its
 * logs and the input for a second opinion. Most tests record a selector from the page with
 * elementToSelector, change the record or the page, and let FindAction run the replay tree on it.
 * One test skips the search and joins ready-made results for target and ancestor. The page is
 * shared by the tests and has to be emptied after each.
 */
import { afterEach, expect, test } from 'vitest';
import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';
import { elementToSelector, FindExecutionConfiguration, type FindModel, getNowInMillis } from '../index.ts';
import { BaseFindStrategy } from '../strategies/base-find-strategy.ts';
import type { FindResult } from '../types.ts';
import { createUnifiedExecutionStrategy } from './execution-strategies.ts';
import { FindAction } from './find-action.ts';
import { composeMultiResult, elementToFindResult } from './find-results.ts';

const element = (query: string) => document.querySelector<HTMLElement>(query)!;
/**
 * The uuid is set last, so it replaces whatever the recording gave. The hints in the first test
 * refer to it.
 */
const record = (query: string): ElementSelector => ({ ...elementToSelector(element(query)), uuid: 'target' });
/**
 * The tree is built anew for each descriptor, because its budgets depend on it. Object.assign
 * changes the given configuration itself, so a test can look at its logger afterwards; isReported
 * is what brings the digest.
 */
const find = (descriptor: FindDescriptor, configuration = new FindExecutionConfiguration(400)) =>
  new FindAction(createUnifiedExecutionStrategy(undefined, descriptor), 400).execute(
    descriptor,
    Object.assign(configuration, { isReported: true }),
    true,
  );

/** Every member of a record at any depth, page nodes aside. */
function membersOf(value: unknown, seen = new Set<unknown>()): string[] {
  // Stops at page nodes, which would lead into the whole document, and at objects met before,
  // which would make a cycle endless.
  if (typeof value !== 'object' || value === null || value instanceof Node || seen.has(value)) return [];
  seen.add(value);
  return Object.entries(value).flatMap(([key, member]) => [key, ...membersOf(member, seen)]);
}

// Leftover elements would change the counts of matches in the page that the digest reports.
afterEach(() => document.body.replaceChildren());

test('A find leaves the descriptor of its caller alone and hands out no strategies and search contexts', async () => {
  document.body.innerHTML = '<form><button>Save</button></form>';
  const descriptor: FindDescriptor = {
    selector: { ...record('button'), relative_xpath: './button[1]' },
    auxiliaryDescriptors: [{ selector: { ...record('form'), uuid: 'form' } }],
    findOptions: { hints: { selectorSubstitutions: { target: { text: 'Save' } } } },
  };
  // A deep copy taken before the find; comparing with the descriptor itself afterwards would prove
  // nothing.
  const before = structuredClone(descriptor);
  const configuration = new FindExecutionConfiguration();
  const result = await find(descriptor, configuration);
  expect(result).toMatchObject({ success: true, findDigest: { find_descriptor_type: 'ancestor_target' } });
  expect(descriptor).toEqual(before);
  // After the find, the logger of the caller's configuration holds no entries.
  expect(configuration.logger.getLogs()).toEqual([]);
  const members = membersOf(result);
  // Makes sure that the walk reaches the candidates. Without this, the checks for absent members
  // would also pass on an almost empty result.
  expect(members).toContain('auxiliaryCandidates');
  for (const inner of ['currentContextNode', 'findStrategy', 'targetFindStrategy', 'ancestorFindStrategy']) {
    expect(members).not.toContain(inner);
  }
});

test('An error inside a strategy is a failed find that tells what happened', async () => {
  // Stands for a strategy with a programming error: it throws where a result is expected.
  class Broken extends BaseFindStrategy {
    override findWithOverrides(): never {
      throw new TypeError('no such page');
    }
  }
  const descriptor = { selector: { uuid: 'target', tag_name: 'a' } };
  // The promise must resolve. If the error came through, this await would throw and the test would
  // fail here.
  const result = await new FindAction(new Broken(), 400).execute(descriptor);
  expect(result).toMatchObject({ success: false, strategyId: 'UnknownStrategy' });
  const entry = result.logs?.find(({ type }) => type === 'unknown');
  expect(entry).toMatchObject({ severity: 'error', logDestination: 'internal' });
  // The entry names the class of the error as well as its message, so that the log alone tells
  // what went wrong.
  expect(entry?.message).toContain(
    'TypeError when executing find in zerezuzezo-find. \nError Message: no such page',
  );
});

test('The digest sets what was recorded beside what was found, and never holds a typed password', async () => {
  document.body.innerHTML =
    '<input type="password" name="pin" @click="go()"><input name="pin" value="x"><b name="pin"></b>';
  const selector = { ...record('input'), value: 'secret', title_attr: 'PIN' };
  const configuration = { propertyPreferences: { value: { intended: true, value: 'secret' } } };
  // Set only after recording, so the secret is now both in the page and, by hand, in the record:
  // either could leak it.
  element('input').setAttribute('value', 'secret');
  // Once the value is merely recorded and once it is intended, as a preference holds a second copy
  // of the secret.
  for (const descriptor of [{ selector }, { selector, configuration }]) {
    // Of 20,200 ms, 20,000 are used up already, which leaves about 200 for the find.
    const late = new FindExecutionConfiguration(20_200, getNowInMillis() - 20_000);
    const { success, findDigest, logs } = await find(descriptor, late);
    expect(success).toBe(true);
    // Turning both into one string finds the secret at whatever depth it might sit, also inside a
    // message.
    expect(JSON.stringify([findDigest, logs])).not.toContain('secret');
  }
  const { findDigest } = await find({ selector: record('input') });
  const attributes = Object.fromEntries(
    findDigest!.chosen_candidate!.attributes.map(attribute => [attribute.attribute_id, attribute]),
  );
  // Two inputs carry the name, and the b element makes it three when the tag does not matter.
  expect(attributes.name).toMatchObject({
    target_value: 'pin',
    found_value: 'pin',
    did_match_target: true,
    was_located_by: true,
    total_target_matches_in_dom: 2,
    total_found_matches_in_dom_any_tag: 3,
  });
  expect(attributes['@click']).toMatchObject({ target_value: 'go()', did_match_target: true });
});

test.each([
  ['the recorded words', 'Ann Miller of Berlin', false],
  ['more words on top', 'New! Ann Miller of Berlin', false],
  ['other words', 'Bob Fisher from Paris', true],
])('A target inside of what shows %s', (_, words, isHeal) => {
  document.body.innerHTML = `<section><p>${words}</p><button>Edit</button></section>`;
  // Recorded from the page as it is now, so the target itself fits in every row and only the
  // ancestor can make the result a heal.
  const target = { selector: record('button') };
  // The recorded text is the same in every row and includes that of the button. "New! Ann Miller
  // of Berlin" still contains it, which is no heal; the words about Bob do not.
  const ancestor = { selector: { ...record('section'), uuid: 'card', text: 'Ann Miller of Berlin Edit ' } };
  // The candidate is reduced to its element, and the cast to never lets the incomplete object pass
  // the type check.
  const found = (strategyId: string, descriptor: FindDescriptor, query: string): FindResult => ({
    ...elementToFindResult(strategyId, element(query), descriptor),
    foundCandidate: { candidate: element(query) } as never,
  });
  const inside = found('PropertyWeightedFindOneStrategy', ancestor, 'section');
  expect(composeMultiResult(target, found('', target, 'button'), ancestor, inside).isHeal).toBe(isHeal);
});

test('A heal with another text asks for a second opinion, which is then compared with the first', async () => {
  // The text to be recorded, Order, is on the page, but in a paragraph; the button with the right
  // name says Buy.
  document.body.innerHTML = '<button id="a" name="go">Buy</button><p>Order</p>';
  const attributes = ['innerText', 'name'].map(attribute_id => ({
    attribute_id,
    selector_key: attribute_id === 'name' ? 'name' : 'text',
    is_expected_exact_phase: true,
    is_expected_consistent_phase: true,
    stability: 1,
  }));
  // The timeouts of 0 leave the exact and the consistent phase no time to wait. A digest_count of
  // 5 is enough for a second opinion, while the 4 at the end of this test is not.
  const findModel: FindModel = {
    digest_count: 5,
    attributes,
    exact_phase_timeout_ms: 0,
    consistent_phase_timeout_ms: 0,
  };
  // Overwrites what was just recorded, so that the button differs from its record in text and
  // width.
  const selector = { ...record('button'), text: 'Order', bounding_width: '300' };
  const descriptor: FindDescriptor = { selector, findModel };
  const first = await find(descriptor);
  expect(first).toMatchObject({ success: true, isHeal: true, meetsCriteriaForAdvancedAutoHeal: true });
  // The id is offered for evaluation although the model lists only innerText and name.
  expect(first.advancedAutoHealInput).toEqual({
    primaryTextAttribute: { id: 'innerText', value: 'Order' },
    candidatesTextForEvaluation: [{ id: first.findDigest!.chosen_candidate!.id, text: 'Buy' }],
    attributesForEvaluation: [
      { id: 'id', value: 'a' },
      { id: 'name', value: 'go' },
    ],
  });

  const attributeEvaluation = [{ id: 'name', weight: 1 }];
  const evaluated = { ...descriptor, evaluation: { attributeEvaluation } };
  const strategy = createUnifiedExecutionStrategy(undefined, evaluated, true);
  // The first result goes in as the last argument. That is how the second digest can keep the
  // first start time and say that both finds chose the same candidate.
  const second = await new FindAction(strategy, 400).execute(evaluated, undefined, true, first);
  expect(second.findDigest).toMatchObject({
    find_start_time: first.findDigest!.find_start_time,
    find_strategy_id: 'AdvancedAutoHealFindStrategy',
    analytical_data: { evaluated_attributes: attributeEvaluation, is_final_candidate_equal: true },
  });

  // The find heals as before; only the input for a second opinion is missing.
  const few = await find({ ...descriptor, findModel: { ...findModel, digest_count: 4 } });
  expect(few).toMatchObject({ isHeal: true, meetsCriteriaForAdvancedAutoHeal: false });
  expect(few.advancedAutoHealInput).toBeUndefined();
});
