import { Agent } from 'node:http';
import { Duplex } from 'node:stream';
import type { FlowRun } from './contract.ts';
import { runFlow, type ScriptHost, startState } from './run-flow.ts';

/** After so many the first request of a test is as quick as the later ones. */
const requests = 100;

const answer = 'HTTP/1.1 200 OK\r\ncontent-type: application/json\r\ncontent-length: 2\r\n\r\n{}';
const endOfRequest = '\r\n\r\n';

/** A server without a network. */
class OwnAnswers extends Agent {
  override createConnection(): Duplex {
    return new Duplex({
      read() {},
      write(data: Buffer, _encoding, done) {
        if (data.includes(endOfRequest)) this.push(answer);
        done();
      },
    });
  }
}

const flow: FlowRun = {
  collection: {
    item: [
      {
        id: 'rehearsal',
        request: { method: 'GET', url: { protocol: 'http', host: ['localhost'], path: ['a'] } },
        event: [
          {
            listen: 'test',
            script: { exec: ['pm.test("", () => pm.expect(pm.response.json()).to.eql({}));'] },
          },
        ],
      },
    ],
  },
  variables: {},
  flowInstanceId: '',
};

/**
 * The code that runs requests is large and slow at first. It goes through a few that leave no trace, before the user
 * sends one. Ends early when that happens.
 */
export async function rehearse(host: ScriptHost, isAsked: () => boolean): Promise<void> {
  const agents = { http: new OwnAnswers() };
  for (let at = 0; at < requests && !isAsked(); at++) {
    await runFlow(flow, startState({}), { strictSSL: true, agents }, host, () => {});
  }
}
