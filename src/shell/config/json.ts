/**
 * Turns a value into JSON indented by two spaces per level.
 */
export const getPrettyJsonString = (value: unknown): string => JSON.stringify(value, null, 2);
