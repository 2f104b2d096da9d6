/**
 * What runs inside pages. Nothing here touches the page while it loads. What nothing here calls is for hosts that
 * bring page scripts of their own.
 */
export * from './animations.ts';
export * from './app-state.ts';
export * from './app-state-match.ts';
export * from './assertable-values.ts';
export * from './caret.ts';
export * from './coming-up.ts';
export * from './custom-find.ts';
export * from './dragged-thing.ts';
export * from './element-icon.ts';
export * from './element-kinds.ts';
export * from './element-readers.ts';
export * from './element-text.ts';
export * from './element-tree.ts';
export * from './elements-at-point.ts';
export * from './event-message.ts';
export * from './frames.ts';
export * from './growth.ts';
export * from './input-label.ts';
export * from './inserted-elements.ts';
export * from './layer-over.ts';
export { readWithout } from './left-out.ts';
export { leaveOut, membersOf, readWithClasses, readWithTexts } from './members.ts';
export * from './next-frame.ts';
export * from './pressable.ts';
export * from './slider-handle.ts';
export * from './text-around.ts';
export * from './text-selection.ts';
export * from './visibility.ts';
export * from './xpath.ts';
export * from './xpath-query.ts';
