/**
 * Many pages ask for files through a field that they never put into the page: nobody could see what is chosen there, and
 * no step could find it. It lies in the page, unseen, for as long as the question is open.
 */
function holdLooseFileInputs(): void {
  const { prototype } = HTMLInputElement;
  /** The field with all that it belongs to: a form has to keep it. */
  const wholeOf = (input: Element): Element => {
    let whole = input;
    for (let at: Node | null = input; at; at = at.parentNode ?? (at as ShadowRoot).host ?? null) {
      if (at instanceof Element) whole = at;
    }
    return whole;
  };
  const hold = (input: HTMLInputElement) => {
    const holder = document.createElement('div');
    holder.style.setProperty('display', 'none', 'important');
    const whole = wholeOf(input);
    const place = document.createComment('');
    whole.replaceWith(place);
    holder.append(whole);
    document.documentElement.append(holder);
    const release = () =>
      setTimeout(() => {
        if (whole.parentNode === holder) {
          whole.remove();
          place.replaceWith(whole);
        }
        holder.remove();
      });
    for (const end of ['change', 'cancel']) input.addEventListener(end, release, { once: true });
  };
  for (const name of ['click', 'showPicker'] as const) {
    const open = prototype[name];
    prototype[name] = function (this: HTMLInputElement) {
      if (this.type === 'file' && !this.isConnected) hold(this);
      open.call(this);
    };
  }
}

/** For the page's own world, before any script of the page runs. */
export const looseFileInputsSource = `(${holdLooseFileInputs})();`;
