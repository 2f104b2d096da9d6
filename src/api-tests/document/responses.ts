import { withoutRoot } from '../../model/steps/answers.ts';
import { parseAnswer } from '../../model/steps/long-numbers.ts';
import type { ApiResponse, ResponseTarget, StepExecutionResult, StepFailure } from './types.ts';

const isHeader = (name: string) => {
  const wanted = name.toLowerCase();
  return ({ key }: { key: string }) => key.toLowerCase() === wanted;
};

export function getResponseContentType(
  response: Pick<ApiResponse, 'header'> | undefined,
): string | undefined {
  return response?.header.find(isHeader('content-type'))?.value;
}

const binaryContentTypes = [
  'image/',
  'audio/',
  'video/',
  'application/octet-stream',
  'application/zip',
  'application/gzip',
  'application/x-gzip',
  'application/x-tar',
  'application/x-rar-compressed',
  'application/x-7z-compressed',
  'application/x-bzip',
  'application/x-rar',
];

export function isBinaryContentType(contentType: string | undefined): boolean {
  const type = contentType?.trim().toLowerCase() ?? '';
  return binaryContentTypes.some(start => type.startsWith(start));
}

/** "application/json", "application/problem+json; charset=utf-8" and their like. */
export const isJsonContentType = (contentType: string): boolean =>
  /^[^;]*[/+](x-)?json\s*(;|$)/i.test(contentType);

/** For the character set that the type names, as scripts read it; UTF-8 where it names none or one that nobody knows. */
export function decoderFor(contentType = '', options?: TextDecoderOptions): TextDecoder {
  const charset = /;\s*charset\s*=\s*"?([^\s;"]+)/i.exec(contentType)?.[1];
  try {
    return new TextDecoder(charset, options);
  } catch {
    return new TextDecoder('utf-8', options);
  }
}

/** JSON as its value, other text as text, "<n> bytes of data" where it is neither. Never throws. */
function decodeResponseBody(stream: ApiResponse['stream'] | undefined, contentType?: string): unknown {
  const length = stream?.data.length;
  if (!length) return undefined;
  if (!contentType) return `${length} bytes of data with unknown type`;
  let text: string;
  try {
    text = decoderFor(contentType, { fatal: true }).decode(stream.data);
  } catch {
    console.log('Unable to convert body.data to string');
    return `${length} bytes of data`;
  }
  if (!isJsonContentType(contentType)) return text;
  try {
    return parseAnswer(text);
  } catch {
    console.log('Unable to parse body into JSON object.');
    return text;
  }
}

const decoded = new WeakMap<object, unknown>();

/** The body's value, worked out once for each answer. */
export function decodedBodyOf(response: ApiResponse): unknown {
  if (!decoded.has(response)) {
    decoded.set(response, decodeResponseBody(response.stream, getResponseContentType(response)));
  }
  return decoded.get(response);
}

/** What the last answer has at the target; null for an unknown target, undefined when nothing is there. */
export function findAssertionTargetValue(
  entry: ResponseTarget,
  result: StepExecutionResult | undefined,
  variables: Record<string, string>,
): unknown {
  const response = result?.response;
  if (!response) return undefined;
  switch (entry.assertTarget) {
    case 'Header': {
      const [first, ...others] = response.header.filter(isHeader(entry.headerName ?? ''));
      return first && { ...first, value: [first, ...others].map(({ value }) => value).join(', ') };
    }
    case 'JSONBody': {
      const path = replaceReferences(withoutRoot(entry.bodyPath?.trim() ?? ''), variables);
      return path ? valueAtPath(decodedBodyOf(response), path) : decodedBodyOf(response);
    }
    case 'Size':
      return response.responseSize;
    case 'Status':
      return response.code;
    case 'TextBody':
      return decodedBodyOf(response);
    default:
      return null;
  }
}

/** As a run gives it to a variable. */
export function variableValueIn(
  target: ResponseTarget,
  result: StepExecutionResult | undefined,
  variables: Record<string, string>,
): string | undefined {
  const found = findAssertionTargetValue(target, result, variables);
  const value = target.assertTarget === 'Header' ? (found as { value: string } | undefined)?.value : found;
  return typeof value === 'string' ? value : JSON.stringify(value);
}

/** References to variables that have a value, written with or without "@". */
function replaceReferences(text: string, variables: Record<string, string>): string {
  return text.replace(/\{\{@?([^{}]+)\}\}/g, (reference, name: string) =>
    Object.hasOwn(variables, name) ? variables[name]! : reference,
  );
}

const segmentPattern = /\[(?:(["'])(?<quoted>.*?)\1|(?<index>[^\]]*))\]|(?<name>[^.[\]]+)/g;

/** Dotted names and bracketed indices lead into the value; a whole path that is a name itself wins. */
function valueAtPath(value: unknown, path: string): unknown {
  if (isRecord(value) && path in value) return value[path];
  let at = value;
  for (const { groups } of path.matchAll(segmentPattern)) {
    if (at === undefined || at === null) return undefined;
    at = (at as Record<string, unknown>)[groups!.quoted ?? groups!.index ?? groups!.name!];
  }
  return at;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/** Everything that went wrong in the step: failed checks, errors in its scripts, the request's own error. */
export function failuresOf(result: StepExecutionResult | undefined): StepFailure[] {
  if (!result) return [];
  const { assertions, requestError, scriptErrors = [] } = result;
  return [
    ...(requestError
      ? [
          {
            error: {
              name: requestError.code ?? 'Error',
              message: requestError.message ?? 'The request failed',
            },
          },
        ]
      : []),
    ...scriptErrors,
    // Without an answer there was nothing to check.
    ...(requestError ? [] : assertions).flatMap(({ error }) =>
      error ? [{ at: error.test, error: { name: error.name, message: error.message } }] : [],
    ),
  ];
}
