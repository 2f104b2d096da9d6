/** Headers that only the client itself may set, as in a browser. */
const FORBIDDEN_HEADERS_PREFIX = ['Proxy-', 'Sec-'];
const FORBIDDEN_HEADERS = [
  'Accept-Charset',
  'Accept-Encoding',
  'Access-Control-Request-Headers',
  'Access-Control-Request-Method',
  'Connection',
  'Content-Length',
  'Cookie',
  'Cookie2',
  'Date',
  'DNT',
  'Expect',
  'Host',
  'Keep-Alive',
  'Origin',
  'Referer',
  'TE',
  'Trailer',
  'Transfer-Encoding',
  'Upgrade',
  'User-Agent',
  'Via',
];

export function isHeaderForbidden(name: string): boolean {
  const lower = name.toLowerCase();
  return (
    FORBIDDEN_HEADERS_PREFIX.some(prefix => lower.startsWith(prefix.toLowerCase())) ||
    FORBIDDEN_HEADERS.some(header => header.toLowerCase() === lower)
  );
}
