/** Templates and the variables they give. Holds a parser: nothing that runs inside tested pages may import it. */
export * from './declared-variables.ts';
export { EMPTY_VARIABLE_VALUE_PLACEHOLDER, type TemplateVariables } from './evaluate.ts';
export * from './fake-data.ts';
export * from './literal.ts';
export * from './preview.ts';
export * from './session-variables.ts';
