/**
 * Lets the type checker accept stylesheet and font imports, typed as any.
 */
declare module '*.css';
declare module '@fontsource-variable/inter';
