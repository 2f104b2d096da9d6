import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { phraseOf, quoted, say } from '../../model/page/index.ts';
import type { AccessibilityCheckConfig } from '../../model/steps/script/index.ts';
import type { ChromeFrame } from '../chrome/chrome-frame.ts';
import { StepFailure, unmet } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import type { Verbs } from './verbs.ts';

const severities = ['minor', 'moderate', 'serious', 'critical'];

interface Violation {
  id: string;
  impact?: string;
  help: string;
  nodes: { target: unknown[]; html: string }[];
}

/** What a rule can give, the weightiest first: a page passes only what all of its frames pass. */
const results = ['violations', 'incomplete', 'passes', 'inapplicable'] as const;

type Report = Record<(typeof results)[number], Violation[]> & { [part: string]: unknown };

let engine: Promise<string> | undefined;

/** Read when a first check runs: few tests have one. */
function loadEngine(): Promise<string> {
  engine ??= readFile(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');
  return engine;
}

export const accessibilityVerbs: Verbs<'accessibility_check'> = {
  accessibility_check: async ({ checkConfig = {}, find }, run) => {
    if (!find) {
      const page = run.frame.page();
      return judge(
        await checkFrames(checkConfig.runInMainFrame ? page.mainFrame() : run.frame, checkConfig),
        checkConfig,
      );
    }
    return run.onElement(find, async ({ frame, key }) =>
      judge(await checkFrame(frame, checkConfig, run, key), checkConfig),
    );
  },
};

/** What a page needs once, whatever frames it has. */
const rulesOfPages = ['bypass', 'landmark-one-main', 'page-has-heading-one', 'region'];

/** Content without an address of its own belongs to the page around it. */
const isFromOtherSite = (frame: ChromeFrame, outer: ChromeFrame): boolean => {
  const [inside, outside] = [frame, outer].map(each => /^https?:\/\/[^/]+/.exec(each.url())?.[0]);
  return inside !== undefined && outside !== undefined && inside !== outside;
};

/**
 * The frame with those inside it; each is checked on its own, since sites cannot see into each other. What comes
 * from other sites counts only where the step asks for it.
 */
async function checkFrames(frame: ChromeFrame, config: AccessibilityCheckConfig): Promise<Report> {
  const reports = [await checkFrame(frame, config)];
  const inner = {
    ...config,
    disabledRules: [
      ...(config.disabledRules ?? []),
      ...(config.disabledRulesOnIframes ?? []),
      ...rulesOfPages,
    ],
  };
  for (const child of frame.childFrames()) {
    if (config.bypassCors || !isFromOtherSite(child, frame)) reports.push(await checkFrames(child, inner));
  }
  return reports.length > 1 ? merge(reports) : reports[0]!;
}

function merge(reports: readonly Report[]): Report {
  const merged: Report = { ...reports[0]!, violations: [], incomplete: [], passes: [], inapplicable: [] };
  const judged = new Set<string>();
  for (const kind of results) {
    const byRule = Map.groupBy(
      reports.flatMap(report => report[kind]),
      ({ id }) => id,
    );
    for (const [id, [first, ...others]] of byRule) {
      if (judged.has(id) || !first) continue;
      judged.add(id);
      merged[kind].push({ ...first, nodes: [first, ...others].flatMap(({ nodes }) => nodes) });
    }
  }
  return merged;
}

/** Runs in pages. */
const runEngine = `async (options, element) => {
  const report = await globalThis.axe.run(element ?? document, options);
  return JSON.parse(JSON.stringify(report));
}`;

async function checkFrame(
  frame: ChromeFrame,
  { tags, rules, disabledRules = [] }: AccessibilityCheckConfig,
  run?: StepRun,
  key?: string,
): Promise<Report> {
  const runOnly = rules?.length
    ? { type: 'rule', values: rules }
    : tags?.length
      ? { type: 'tag', values: tags }
      : undefined;
  const options = {
    iframes: false,
    resultTypes: ['violations', 'incomplete'],
    ...(runOnly && { runOnly }),
    rules: Object.fromEntries(disabledRules.map(rule => [rule, { enabled: false }])),
  };
  const world = run?.session.hosts.world ?? 'isolated';
  await frame.worlds.run(frame.driver, world, await loadEngine());
  if (!run || !key) return frame.worlds.call(frame.driver, world, runEngine, [options]);
  const { session, objectId } = await run.session.hosts.elementHandle(frame, key);
  const onElement = `function (options) { return (${runEngine})(options, this); }`;
  return frame.worlds.callOn(session, objectId!, onElement, [options]);
}

function judge(report: Report, { failOn, tags }: AccessibilityCheckConfig) {
  const { violations } = report;
  const data = { axeCoreResults: report };
  const least = severities.indexOf(failOn?.severity ?? '');
  if (failOn?.severity && least < 0)
    throw new StepFailure(say`The accessibility check knows no severity ${quoted(failOn.severity)}.`);
  // Also a page on which there is nothing to check gives the rules that do not apply.
  if (tags?.length && results.every(kind => !report[kind].length))
    throw new StepFailure(say`The accessibility check has no rules for ${tags.join(', ')}.`);
  const grave = least < 0 ? [] : violations.filter(({ impact }) => severities.indexOf(impact ?? '') >= least);
  const [worst] = grave.sort(
    (a, b) => severities.indexOf(b.impact ?? '') - severities.indexOf(a.impact ?? ''),
  );
  if (!worst) {
    const count = violations.length;
    if (!count) return { said: say`The accessibility check found no problems.`, data };
    const said =
      count === 1
        ? say`The accessibility check found 1 kind of problems.`
        : say`The accessibility check found ${count} kinds of problems.`;
    return { said, data, remark: said };
  }
  const { help, impact = '', nodes } = worst;
  const problem =
    nodes.length === 1
      ? say`${help} (${phraseOf(impact)}, 1 element)`
      : say`${help} (${phraseOf(impact)}, ${nodes.length} elements)`;
  const because = grave.length > 1 ? say`${problem} and ${grave.length - 1} more.` : say`${problem}.`;
  throw new StepFailure(say`The accessibility check failed: ${because}`, { data, ...unmet(because) });
}
