import { i18n } from '../../src/ui/shell/texts/i18n.ts';

/** As the main process has it. */
export const translate = (key: string, values?: Record<string, unknown>): string => i18n.t(key, values ?? {});
