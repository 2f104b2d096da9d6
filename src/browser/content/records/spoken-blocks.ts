const editors = '[contenteditable]:not([contenteditable=false])';

/** The others with it, of which a text is made: there are no words around them, and only its own tell it from the others. */
function blocksWith(editor: Element): Element[] {
  const others = [...document.querySelectorAll(editors)].filter(each => !editor.contains(each));
  let box = others.length ? editor.parentElement : null;
  while (box && !others.some(each => box!.contains(each))) box = box.parentElement;
  if (!box) return [];
  const found = [...box.querySelectorAll(editors)];
  const words = found.map(each => each.textContent).join('');
  return words.replace(/\s/g, '') === box.textContent.replace(/\s/g, '') ? found : [];
}

export const isBlock = (editor: Element): boolean => blocksWith(editor).length > 0;

/** Of one in which nothing is written yet: "the third paragraph". */
export const placeAmongBlocks = (editor: Element): string | undefined =>
  String(blocksWith(editor).indexOf(editor) + 1).replace(/^0$/, '') || undefined;
