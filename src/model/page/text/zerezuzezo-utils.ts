import { b64DecodeUnicode, b64EncodeUnicode } from './base64.ts';
import {
  buildStepArgumentString,
  escapeZerezuzezoString,
  readZerezuzezoString,
  serializeStepArgumentValue,
  unescapeZerezuzezoString,
} from './script-text.ts';
import {
  findVariables,
  getVariableNameFromLoneVariablePattern,
  isLoneVariablePattern,
  isValidUserVariableName,
  isValidVariableName,
  replaceVariables,
} from './variable-references.ts';

/** The script's text functions under one name. */
export const ZerezuzezoUtils = {
  b64DecodeUnicode,
  b64EncodeUnicode,
  buildStepArgumentString,
  escapeZerezuzezoString,
  findVariables,
  getVariableNameFromLoneVariablePattern,
  isLoneVariablePattern,
  isValidUserVariableName,
  isValidVariableName,
  readZerezuzezoString,
  replaceVariables,
  serializeStepArgumentValue,
  unescapeZerezuzezoString,
};
