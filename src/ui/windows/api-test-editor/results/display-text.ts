import {
  decodeResponseBody,
  isBinaryContentType,
  isJsonContentType,
} from '../../../../api-tests/document/responses.ts';
import type { EditorLanguage } from '../../../kit/code-editor/source-code-editor.tsx';
import { holdsSecret, isSensitiveName, MASK, maskSecrets } from './secrets.ts';

export interface BodyToShow {
  /** Text as it was typed, or bytes as they came. */
  body?: string | undefined;
  contentData?: Uint8Array | undefined;
  contentType?: string | undefined;
  secrets: readonly string[];
  isMasked: boolean;
}

export interface DisplayText {
  text: string;
  format: EditorLanguage;
  hasSecrets: boolean;
  /** Nobody could read it: `text` is empty. */
  isBinary?: true;
}

const formats: [pattern: RegExp, format: EditorLanguage][] = [
  [/[/+]json/i, 'json'],
  [/html/i, 'html'],
  [/[/+]xml/i, 'xml'],
  [/javascript/i, 'javascript'],
];

/** An editor of code takes no longer ones. */
const longestLine = 5000;

/** The body as people read it: JSON with its lines, secrets hidden. */
export function toDisplayText({
  body,
  contentData,
  contentType,
  secrets,
  isMasked,
}: BodyToShow): DisplayText {
  const format = formats.find(([pattern]) => pattern.test(contentType ?? ''))?.[1] ?? 'text';
  if (contentData && isBinaryContentType(contentType))
    return { text: '', format, hasSecrets: false, isBinary: true };
  const value = contentData
    ? decodeResponseBody({ data: contentData }, contentType)
    : parsed(body, contentType);
  let hasSecrets = false;
  const hide = (name: string, field: unknown) => {
    const isSecret = typeof field === 'string' && field !== '' && isSensitiveName(name);
    hasSecrets ||= isSecret;
    return isSecret && isMasked ? MASK : field;
  };
  const whole = typeof value === 'string' ? value : (JSON.stringify(value, hide, 2) ?? '');
  const text = isMasked ? maskSecrets(whole, secrets) : whole;
  return {
    text: withShortLines(text),
    format,
    hasSecrets: hasSecrets || holdsSecret(whole, secrets),
  };
}

function parsed(body = '', contentType = ''): unknown {
  if (!isJsonContentType(contentType)) return body;
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

/** Most texts have none that is too long, and looking for one is quick. */
function withShortLines(text: string): string {
  let start = 0;
  let isLong = false;
  while (!isLong && start < text.length) {
    const end = text.indexOf('\n', start);
    isLong = (end < 0 ? text.length : end) - start > longestLine;
    start = end < 0 ? text.length : end + 1;
  }
  return isLong ? text.replace(new RegExp(`[^\\n]{${longestLine}}(?=[^\\n])`, 'g'), '$&\n') : text;
}
