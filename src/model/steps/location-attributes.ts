/** The parts of a page's address that an assertion can read, without the marks that separate them. */
export function normalizeLocationAttributes(address: URL | Location): Record<string, string> {
  const { href, protocol, host, hostname, port, pathname, search, hash, username, password } = address as URL;
  return {
    href,
    protocol: protocol.replace(':', ''),
    host,
    hostname,
    port,
    pathname,
    search: search.replace('?', ''),
    hash: hash.replace('#', ''),
    username,
    password,
  };
}
