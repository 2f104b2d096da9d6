/**
 * Links to programs of this machine, such as "tel:", open a window of the browser that lies over the page until somebody
 * answers it. A test has no use for the program.
 */
function stayInBrowser(): void {
  const ownSchemes = /^(?:https?|file|blob|data|about|javascript|view-source|chrome[\w-]*):/i;
  window.navigation?.addEventListener('navigate', event => {
    if (!ownSchemes.test(event.destination.url)) event.preventDefault();
  });
}

export const stayInBrowserSource = `(${stayInBrowser})();`;
