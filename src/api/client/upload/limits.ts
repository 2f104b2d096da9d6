export const DEFAULT_MAX_CHUNK_SIZE_BYTES = 31 * 1024 * 1024;
export const DEFAULT_MAX_CONCURRENT_CHUNK_UPLOADS = 4;

/** What the first chunks have; they show how fast the line is. */
export const FIRST_CHUNK_SIZE_BYTES = 1024 * 1024;
/** Chunks are as large as the line can carry in this time, so that one that is lost costs little. */
export const CHUNK_DURATION_MILLISECONDS = 20_000;

/** For hosts that take app files for a workspace, like the next one. */
const EFFECTIVE_ALLOWED_MOBILE_APP_FILE_EXTENSIONS = ['apk', 'zip', 'aab'] as const;

/** What users are told. */
export const ALLOWED_MOBILE_APP_FILE_EXTENSIONS_DESCRIPTION: readonly string[] = [
  ...EFFECTIVE_ALLOWED_MOBILE_APP_FILE_EXTENSIONS.filter(extension => extension !== 'aab'),
  'app (macOS only)',
];
