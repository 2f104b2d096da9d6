import type { ElementSelector, FindDescriptor } from '../../model/page/index.ts';

/** The descriptor with its selector set to be looked up inside the node; without a node, in the whole document. */
export function withContextNode(descriptor: FindDescriptor, contextNode: Node | undefined): FindDescriptor {
  const selector: ElementSelector = { ...descriptor.selector };
  if (contextNode) selector.currentContextNode = contextNode;
  else delete selector.currentContextNode;
  return { ...descriptor, selector };
}
