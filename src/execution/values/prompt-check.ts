import { messageOf, say } from '../../model/page/index.ts';
import type { AIPrompt } from '../../model/steps/script/index.ts';
import { type ServiceSession, workspaceApi } from '../service-calls.ts';
import { Undecided } from '../step-failure.ts';
import { textForLog } from './values.ts';
import type { Verdict } from './verdict.ts';

/**
 * The service's model judges what a picture shows. Where it gives no verdict, nothing has been found out: that is
 * neither true nor false.
 */
export async function judgeByPrompt(
  session: ServiceSession & { variables: Parameters<typeof textForLog>[1] },
  { userPrompt, metaPrompt, criteria }: AIPrompt,
  takePicture: () => Promise<string>,
): Promise<Verdict> {
  const { api, workspaceId } = workspaceApi(session, say`Assertions by an AI prompt`);
  // A model is told no passwords.
  const readable = (text: string) => textForLog(text, session.variables);
  const request = {
    workspace_id: workspaceId,
    screenshot: await takePicture(),
    screenshot_mime_type: 'image/png',
    user_prompt: readable(userPrompt),
    ...(metaPrompt && { meta_prompt: readable(metaPrompt) }),
    ...(criteria?.length && { criteria: criteria.map(readable) }),
  };
  const answer = await api.analysiss.evaluateAssertion(request).catch(refuse);
  if (typeof answer?.success !== 'boolean') throw new Undecided(say`The service has given no verdict.`);
  return { holds: answer.success, because: say`${(answer.explanation ?? '').trim().replace(/\.$/, '')}` };
}

function refuse(failure: { status?: number }): never {
  const hasNone = failure.status !== undefined && notThere.includes(failure.status);
  throw new Undecided(
    hasNone
      ? say`Assertions by an AI prompt need a service that judges them, and this one does not.`
      : say`The service has not judged the assertion: ${messageOf(failure)}.`,
  );
}

/** How a service answers that has no such part. */
const notThere: readonly number[] = [404, 501];
