import type { MessageBoxOptions } from '../desktop.ts';
import type { DrawnBox } from './injected/message-box.ts';

/** The title stands over the text, for a box in a window has no title bar of its own. */
export function drawnBox(options: MessageBoxOptions): Omit<DrawnBox, 'id'> {
  const { type, title, message, detail, buttons } = options;
  const heading = title || message;
  const byLabel = buttons.findIndex(label => /^(cancel|no|キャンセル|いいえ)$/i.test(label));
  return {
    type,
    heading,
    paragraphs: [heading === message ? '' : message, detail ?? ''].filter(Boolean),
    buttons: buttons.length ? buttons : ['OK'],
    defaultId: options.defaultId ?? 0,
    cancelId: options.cancelId ?? Math.max(0, byLabel),
  };
}
