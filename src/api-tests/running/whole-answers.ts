import { subscribe } from 'node:diagnostics_channel';
import type { ClientRequest } from 'node:http';

/** The library takes an answer that breaks off for a short one. Its request fails instead. */
export function refuseBrokenAnswers(): void {
  subscribe('http.client.request.start', message => {
    const { request } = message as { request: ClientRequest };
    request.once('response', response => {
      response.once('error', error => request.emit('error', error));
    });
  });
}
