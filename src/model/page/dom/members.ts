/**
 * A node to read from, not to hand on. Forms answer with a field, and documents with a form or an image, that is called
 * like what is asked for, be it "id", "closest" or "parentElement"; what comes from here has the members of its class.
 */
export function membersOf<Read extends object>(node: Read): Read {
  const isShadowed = node instanceof HTMLFormElement || node instanceof Document;
  return isShadowed ? (new Proxy(node, membersOfClass) as Read) : node;
}

const membersOfClass: ProxyHandler<object> = {
  get(node, name) {
    const member: unknown = Reflect.get(Object.getPrototypeOf(node), name, node);
    return typeof member === 'function' ? member.bind(node) : member;
  },
};
