import { Socket } from 'node:net';

/**
 * The library also takes "http://unix:/file:/" for an address, in a test as in a server's redirect. Behind such a file
 * listens a program of this machine that trusts whoever may open it.
 */
export function reachServersOnly(): void {
  const connect = Socket.prototype.connect as (this: Socket, ...target: unknown[]) => Socket;
  Socket.prototype.connect = function (this: Socket, ...given: unknown[]): Socket {
    const [target] = given.flat() as { path?: string }[];
    if (!target?.path) return connect.apply(this, given);
    return this.destroy(new Error(`Requests go to servers, not to files of this machine: ${target.path}`));
  } as typeof Socket.prototype.connect;
}
