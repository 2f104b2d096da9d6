/** Whatever fetch function it came from. */
export const isResponse = (failure: unknown): failure is Response =>
  typeof (failure as Response | undefined)?.status === 'number';

/** Why a request failed, in words; of a refusal, those of the service. */
export async function reasonOf(failure: unknown): Promise<string> {
  if (!isResponse(failure)) return (failure as Error).message;
  const answer = (await failure.json().catch(() => undefined)) as { message?: string } | undefined;
  return answer?.message || failure.statusText || `status ${failure.status}`;
}

/** The answer as callers get it thrown: it can still be read, and has a message like every error. */
export const asFailure = async (response: Response): Promise<Response & { message: string }> =>
  Object.assign(response, { message: await reasonOf(response.clone()) });
