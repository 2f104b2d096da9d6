/** The protocol's words for what can go wrong, with the status that each has. */
const statuses = {
  'invalid argument': 400,
  'invalid session id': 404,
  'no such element': 404,
  'stale element reference': 404,
  'unknown command': 404,
  'javascript error': 500,
  'unknown error': 500,
} as const;

export class ProtocolError extends Error {
  constructor(
    readonly kind: keyof typeof statuses,
    message: string,
  ) {
    super(message);
  }

  answer(): Response {
    const value = { error: this.kind, message: this.message, stacktrace: '' };
    return Response.json({ value }, { status: statuses[this.kind] });
  }
}

export const phoneIsOff = () => new ProtocolError('invalid session id', 'This phone is off.');
