import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Longer names of sockets are cut by the system. */
const maxSocketPath = 100;

/** Where the instances of one data folder meet: a file's name, not a port. */
function meetingPoint(dataFolder: string): string {
  const name = createHash('sha256').update(dataFolder).digest('hex').slice(0, 16);
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  const path = join(dataFolder, 'instance');
  return path.length > maxSocketPath ? join(tmpdir(), `instance-${name}`) : path;
}

/** Hands the arguments to the instance that runs already; false when there is none. */
export function handOver(dataFolder: string, argv: string[]): Promise<boolean> {
  return new Promise(resolve => {
    const socket = connect(meetingPoint(dataFolder));
    socket.once('error', () => resolve(false));
    socket.once('connect', () => socket.end(JSON.stringify(argv)));
    socket.once('close', hadError => resolve(!hadError));
    socket.resume();
  });
}

/** Makes this the first instance, which hears the arguments of later ones. */
export function beFirst(dataFolder: string, heard: (argv: string[]) => void): Promise<Server> {
  const path = meetingPoint(dataFolder);
  if (process.platform !== 'win32') rmSync(path, { force: true });
  const server = createServer({ allowHalfOpen: true }, socket => {
    let text = '';
    socket.setEncoding('utf8');
    socket.on('data', data => {
      text += data;
    });
    socket.on('error', () => {});
    socket.on('end', () => {
      socket.end();
      heard(JSON.parse(text));
    });
  });
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(path, () => resolve(server));
    server.unref();
  });
}
