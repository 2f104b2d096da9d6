import {
  decoderFor,
  isBinaryContentType,
  isJsonContentType,
} from '../../../../api-tests/document/responses.ts';
import { HIDDEN_VALUE } from '../../../../model/page/index.ts';
import { type TextLines, toLines } from '../../../kit/code-view/text-lines.ts';
import { indentJson } from './indent-json.ts';
import { holdsSecret, isSensitiveName, maskSecrets } from './secrets.ts';

export interface BodyToShow {
  /** Text as it was typed, or bytes as they came. */
  body?: string | undefined;
  contentData?: Uint8Array | undefined;
  contentType?: string | undefined;
  secrets: readonly string[];
  isMasked: boolean;
}

export interface DisplayText extends TextLines {
  isJson: boolean;
  hasSecrets: boolean;
  /** Nobody could read it: the text is empty. */
  isBinary?: true;
  /** The rest of a long text is still being made. */
  isBeginning?: true;
}

/** What people look at first, of a text that takes long. */
const beginningLength = 200_000;
/** Where it ends, half a secret would be none that is known. */
const uncertainLength = 10_000;

/** The first lines of a long body; nothing of a short one. */
export function beginningOf(whole: BodyToShow): DisplayText | undefined {
  const body = whole.body?.slice(0, beginningLength);
  const contentData = whole.contentData?.subarray(0, beginningLength);
  const length = whole.contentData?.length ?? whole.body?.length ?? 0;
  if (length <= beginningLength) return undefined;
  const { text, ...more } = toDisplayText({ ...whole, body, contentData }, /^\s*[{[]/);
  return { ...more, ...toLines(text.slice(0, -uncertainLength)), isBeginning: true };
}

/** The body as people read it: JSON with its lines, secrets hidden. */
export function toDisplayText(
  { body = '', contentData, contentType, secrets, isMasked }: BodyToShow,
  looksLikeJson?: RegExp,
): DisplayText {
  const isJson = isJsonContentType(contentType ?? '');
  if (contentData && isBinaryContentType(contentType)) {
    return { ...toLines(''), isJson, hasSecrets: false, isBinary: true };
  }
  const given = contentData ? decoderFor(contentType).decode(contentData) : body;
  let hasSecrets = false;
  const hide = (name: string, value: string) => {
    const isSecret = value !== '""' && isSensitiveName(name.slice(1, -1));
    hasSecrets ||= isSecret;
    return isSecret && isMasked ? `"${HIDDEN_VALUE}"` : value;
  };
  const hasLines = isJson && (looksLikeJson?.test(given) ?? isValidJson(given));
  const whole = hasLines ? indentJson(given, hide) : given;
  const text = isMasked ? maskSecrets(whole, secrets) : whole;
  return { ...toLines(text), isJson, hasSecrets: hasSecrets || holdsSecret(whole, secrets) };
}

function isValidJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
