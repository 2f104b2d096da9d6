declare module 'postman-url-encoder/parser' {
  /** References to variables stay whole, whatever their names hold. */
  export function parse(text: string): {
    protocol?: string;
    auth?: string[];
    host?: string[];
    port?: string;
    path?: string[];
    query?: string[];
    hash?: string;
  };
}
