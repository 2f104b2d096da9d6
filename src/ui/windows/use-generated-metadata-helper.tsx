import { type ReactNode, useEffect, useRef } from 'react';
import { TextButton } from '../kit/buttons.tsx';
import { useText } from '../shell/texts/use-text.ts';
import { type RequestState, useRequest } from './use-request.ts';

interface GeneratedMetadataSettings<Request, Response> {
  /** Of the field. */
  currentValue: string | undefined;
  fetchSuggestion: (request: Request) => Promise<Response>;
  request: Request;
  applySuggestion: (value: string) => void;
  /** Texts of the button under the field. */
  labels: Record<'loading' | 'success' | 'idleOrOverridden' | 'error', string>;
  getSuggestedValue: (response: Response) => string;
  generateOnMount?: boolean;
  /** The user takes the suggestion over before it stands in the field. */
  requiresConfirmation?: boolean;
}

interface GeneratedMetadataHelper<Request, Response> {
  /** Stands under the field. */
  helperText: ReactNode;
  mutationResult: RequestState<Request, Response>;
  placeholder: string | undefined;
}

/** Lets the AI suggest a name or a description for what the user has made. */
export function useGeneratedMetadataHelper<Request, Response>({
  currentValue,
  fetchSuggestion,
  request,
  applySuggestion,
  labels,
  getSuggestedValue,
  generateOnMount = false,
  requiresConfirmation = false,
}: GeneratedMetadataSettings<Request, Response>): GeneratedMetadataHelper<Request, Response> {
  const text = useText('common');
  const latest = useRef(currentValue);
  latest.current = currentValue;
  const mutationResult = useRequest(async (asked: Request) => {
    const before = latest.current;
    const response = await fetchSuggestion(asked);
    // What the user has typed meanwhile stays.
    if (latest.current === before) applySuggestion(requiresConfirmation ? '' : getSuggestedValue(response));
    return response;
  });
  const { status, start, reset } = mutationResult;
  const isFirst = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the field is first shown
  useEffect(() => {
    if (isFirst.current && generateOnMount && status === 'idle') start(request);
    isFirst.current = false;
  }, []);

  const suggested = status === 'success' ? getSuggestedValue(mutationResult.data) : undefined;
  const isWaiting = requiresConfirmation && suggested !== undefined && !currentValue;
  const label = {
    loading: labels.loading,
    success: isWaiting || currentValue === suggested ? labels.success : labels.idleOrOverridden,
    idle: labels.idleOrOverridden,
    error: labels.error,
  }[status];
  return {
    mutationResult,
    placeholder: isWaiting ? suggested : undefined,
    helperText: (
      <span data-testid="generate-metadata-helpertext">
        <TextButton
          size="small"
          label={label}
          disabled={status === 'loading'}
          startIcon={status === 'loading' ? 'ai_loading' : 'sync_no_spin'}
          onClick={() => start(request)}
        />
        {isWaiting && (
          <TextButton
            size="small"
            startIcon="check_mui"
            label={text('button.save')}
            onClick={() => {
              applySuggestion(suggested);
              reset();
            }}
          />
        )}
      </span>
    ),
  };
}
