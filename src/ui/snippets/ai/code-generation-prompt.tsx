import type { GenerateCodeRequest } from '../../../api/models/index.ts';
import { useGetApiWrapper } from '../../shell/api-wrapper.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { convertStepParametersToSnippetParameters, type StepParameter } from '../parameters.ts';
import { JS_SNIPPET_DOC_STRING } from '../script-text.ts';
import { AiPromptPanel, type AiPromptPanelProps } from './ai-prompt-panel.tsx';

interface CodeGenerationPromptProps extends Omit<AiPromptPanelProps, 'onPrompt'> {
  currentParameters?: StepParameter[];
  currentSnippetText?: string | undefined;
  onCodeGenerated: (code: string) => void;
  promptContext?: string | undefined;
  snippetType?: string;
  testType?: string | undefined;
}

/** Has the AI write or change the code of a snippet. */
export function CodeGenerationPrompt({
  currentParameters = [],
  currentSnippetText = '',
  onCodeGenerated,
  promptContext,
  snippetType,
  testType,
  workspaceId,
  ...panel
}: CodeGenerationPromptProps) {
  const text = useText('genai');
  const getApi = useGetApiWrapper();
  return (
    <AiPromptPanel
      ariaLabel={text('genai.prompt.label')}
      placeholder={text('genai.prompt.placeholder')}
      {...panel}
      workspaceId={workspaceId}
      onPrompt={async (sessionId, prompt) => {
        const { snippets } = await getApi();
        const { body, prompt_id } = await snippets.generateCode({
          additional_context: promptContext,
          parameters: convertStepParametersToSnippetParameters(currentParameters),
          prompt,
          current_snippet: currentSnippetText.replace(JS_SNIPPET_DOC_STRING, ''),
          session_id: sessionId,
          snippet_type: snippetType,
          test_type: testType,
          workspace_id: workspaceId,
        } as GenerateCodeRequest);
        onCodeGenerated(body ?? '');
        return { body: body ?? '', promptId: prompt_id ?? '' };
      }}
    />
  );
}
