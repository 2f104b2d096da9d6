/*
 * Plays two stories in a rendered page: editing, generating and saving a snippet, and a prompt
 * that fails before it succeeds. Requests go to a stubbed `fetch`, which records path and body in
 * `asked` and replies with whatever `answer` makes. A test therefore has to set `answer` before
 * the step that sends a request.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { click, control, press, type } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import { b64DecodeUnicode, b64EncodeUnicode } from '../../model/page/text/base64.ts';
import { AiPromptPanel } from './ai/ai-prompt-panel.tsx';
import { DEFAULT_JS_SNIPPET_BODY } from './script-text.ts';
import { SnippetEditorForm } from './snippet-editor-form.tsx';

/**
 * A function and not a ready response, because the body of a response can be read only once.
 */
let answer: () => Response;
const asked = vi.fn<(path: string, body: any) => void>();

beforeEach(() => {
  // The mock is shared, and the second test compares its whole list of calls, so none may be left
  // from the first.
  asked.mockClear();
  window.__vorn_envConfig = { baseApiUrl: 'http://api', basePendoTrackingURL: '', env: 'test', version: '1' };
  window.desktopApi = { invoke: async () => 'token', on: () => {}, send: () => {} } as never;
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    asked(new URL(url).pathname, JSON.parse(String(body)));
    return answer();
  });
});
afterEach(() => vi.unstubAllGlobals());

test('a snippet is written by hand and by the AI, and saved as what the user chooses', async () => {
  const saved = vi.fn();
  const snippet = {
    id: '1',
    invariant_id: '2',
    reusable: true,
    name: 'Total',
    body: b64EncodeUnicode('return 1'),
    parameters: [{ id: 'p', name: 'tax', default_value: '19' }],
  };
  await show(
    <SnippetEditorForm snippet={snippet} onSave={saved} onCancel={() => {}} isCodeGenerationEnabled />,
  );

  answer = () => Response.json({ body: DEFAULT_JS_SNIPPET_BODY, prompt_id: 'q' });
  await click('What shall the code do?');
  await type('the title');
  await press('Enter');
  await control('Yes, it was helpful');
  // The script "return 1" has no signature line to rewrite, so it is sent as it was. The
  // parameters go without the value that the step gives.
  expect(asked).toHaveBeenCalledWith(
    '/snippets/generateCode',
    expect.objectContaining({
      prompt: 'the title',
      current_snippet: 'return 1',
      parameters: snippet.parameters,
    }),
  );

  await click('Value of parameter 1');
  await type('7');
  // For a reusable snippet the main action is plain "save"; the one-time choice is among the
  // further options.
  await click('Show more');
  await click('Save as one-time snippet');
  // The form validates asynchronously before it calls `onSave`.
  await vi.waitFor(() => expect(saved).toHaveBeenCalledOnce());
  const [info] = saved.mock.lastCall!;
  expect(info.parameterOverrides).toEqual([{ name: 'tax', value: '7' }]);
  expect(info.snippet).toMatchObject({ name: 'Total', reusable: false });
  // The generated script came without parameters, so "tax" in the signature shows that the editor
  // added it. It carries the default 19; the 7 typed above is found in the overrides alone.
  expect(b64DecodeUnicode(info.snippet.body)).toContain("function vornSnippet(inputs, tax = '19') {");
});

test('a prompt that failed can be tried again, and its answer rated once', async () => {
  const refusal = Object.assign(new Error('Not here'), { status: 501 });
  // The first call fails and each later one succeeds.
  const prompt = vi.fn().mockRejectedValueOnce(refusal).mockResolvedValue({ body: 'x', promptId: 'q' });
  await show(<AiPromptPanel ariaLabel="Prompt" onPrompt={prompt} workspaceId="w" />);
  await click('Prompt');
  await type('a');
  // Alt with Enter must not send the prompt; the button does.
  await press('Alt+Enter');
  expect(prompt).not.toHaveBeenCalled();
  await click('Generate');
  await vi.waitFor(() => expect(document.body.textContent).toContain('generated. This service has no AI.'));
  await click('Generate');
  // The prompt itself is a mock that never reaches `fetch`, so this answers the rating.
  answer = () => new Response('{}');
  await click('No, it was not helpful');
  await vi.waitFor(() => expect(document.body.textContent).toContain('Thank you'));
  // The session is made by the panel, so it is taken from the first call; the second attempt must
  // carry the same one.
  const session = prompt.mock.calls[0]?.[0];
  expect(prompt.mock.calls).toEqual([
    [session, 'a'],
    [session, 'a'],
  ]);
  // Comparing the whole list also proves that the rating was sent just once.
  expect(asked.mock.calls).toEqual([
    [
      '/prompts/feedback',
      { prompt_id: 'q', session_id: session, rating: 0, rating_raw: 'thumbs_down', workspace_id: 'w' },
    ],
  ]);
});
