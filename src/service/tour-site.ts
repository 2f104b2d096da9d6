import { guides } from './guides.ts';

type Serve = (path: string) => Promise<Response>;

interface TourSiteParts {
  shop: Serve;
  /** The built agent that shows guides in a page. */
  agent: Serve;
  staticFiles: Serve;
  /** The application's windows, which show their part of the guides. */
  readers: string;
}

const agentName = '/guide-agent.js';

/** The sample shop once more, with the agent that leads new users through it. */
export const tourSite =
  ({ shop, agent, staticFiles, readers }: TourSiteParts) =>
  async ({ url }: Request): Promise<Response> => {
    const { pathname } = new URL(url);
    if (pathname === agentName) return agent(pathname);
    if (pathname === '/inter.woff2') return staticFiles(pathname);
    if (pathname === '/guides.json') {
      return Response.json(guides, { headers: { 'access-control-allow-origin': readers } });
    }
    const answer = await shop(pathname);
    if (!answer.headers.get('content-type')?.startsWith('text/html')) return answer;
    const page = await answer.text();
    const script = `<script src="${agentName}"></script>`;
    return new Response(page.replace('<title>', `${script}\n<title>`), { headers: answer.headers });
  };
