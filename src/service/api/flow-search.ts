/*
 * Finds reusable flows for a task described in words. Both the task and each flow's two
 * descriptions are cut into sets of words, and a flow's score is the number of words in both.
 * Flows without a shared word drop out.
 */
import type { Hono } from 'hono';
import { jsonBody, refuse } from '../answers.ts';
import type { Records, StoredRecord } from '../records.ts';
import { type ApiContext, answerPage, workspaceOf } from './collection.ts';

/** Also words of languages that write no blanks. */
const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' });

/**
 * Each word counts once, in lower case and without punctuation: "Log in, log out" gives log, in
 * and out.
 */
const wordsOf = (text: string) =>
  new Set(
    [...segmenter.segment(text.toLowerCase())]
      .filter(({ isWordLike }) => isWordLike)
      .map(({ segment }) => segment),
  );

/** The reusable flows that share words with the description of a task, the best ones first. */
export function addFlowSearch(app: Hono<ApiContext>, records: Records) {
  app.post('/flows/references/task', async context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    const { task_description, limit, flow_type, mobile_platform } = await jsonBody(context);
    if (typeof task_description !== 'string') refuse(400, 'The search needs "task_description".');
    const wanted = wordsOf(task_description);
    const sharedWords = (flow: StoredRecord) =>
      [...wordsOf(`${flow.description ?? ''} ${flow.script_description ?? ''}`)].filter(word =>
        wanted.has(word),
      ).length;

    // The filters that cost little come first, so only flows that pass them are cut into words.
    const found = records
      .list('flow', workspace)
      .filter(
        flow =>
          flow.reusable &&
          (!flow_type || flow.flow_type === flow_type) &&
          (!mobile_platform || flow.mobile_platform === mobile_platform),
      )
      .map(flow => ({ flow, score: sharedWords(flow) }))
      .filter(({ score }) => score > 0)
      .sort((one, other) => other.score - one.score)
      .map(({ flow }) => flow);
    // Without a limit, or with 0 or no number, all that were found are answered.
    return answerPage(context, 'flows', found.slice(0, Number(limit) || found.length));
  });
}
