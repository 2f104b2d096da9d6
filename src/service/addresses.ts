/** The addresses under which the running service answers. */
export interface ServiceAddresses {
  api: string;
  identity: string;
  clientId: string;
  webApplication: string;
  localPages: string;
  staticFiles: string;
  updates: string;
  sampleShop: string;
  /** The sample shop on which new users take the guided tour. */
  walkthrough: string;
  /** Only who can read it can log in. It is told to nobody over the network. */
  logInKey: string;
}

/** One port for all of them: browsers take each host name for a site of its own. */
export function addressesAt(port: number, logInKey: string) {
  const plain = `http://127.0.0.1:${port}`;
  const addresses: ServiceAddresses = {
    api: `${plain}/api`,
    identity: `${plain}/identity`,
    clientId: 'vorn-desktop-local-01',
    webApplication: `http://app.localhost:${port}`,
    localPages: `http://desktop.app.localhost:${port}`,
    staticFiles: `${plain}/static`,
    updates: `${plain}/static/updates`,
    sampleShop: `http://shop.localhost:${port}`,
    walkthrough: `http://tour.localhost:${port}`,
    logInKey,
  };
  return { addresses, plain, mail: `http://mail.localhost:${port}`, phone: `http://phone.localhost:${port}` };
}
