import type { CDPSession, Connection, Frame as DriverFrame } from 'puppeteer-core';

// The driver keeps these to itself, though everything here needs them: what a frame is called in the protocol, by
// which session it is reached, and which sessions there are. Its version is pinned.

interface FrameInternals {
  _id: string;
  client: CDPSession;
}

export const protocolIdOf = (frame: DriverFrame): string => (frame as unknown as FrameInternals)._id;

/** Another one once the frame's document comes from another site: the frames of a page may live in several processes. */
export const sessionOf = (frame: DriverFrame): CDPSession => (frame as unknown as FrameInternals).client;

export const sessionsOf = (connection: Connection): CDPSession[] => [
  ...(connection as unknown as { _sessions: Map<string, CDPSession> })._sessions.values(),
];
