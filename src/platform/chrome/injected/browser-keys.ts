/** Keys with which a browser would open tabs, bars and pages of its own; in an application they do nothing. */
export const browserKeys = [
  ...['n', 't', 'o', 's', 'p', 'u', 'd', 'h', 'j', 'l', 'k', 'e', 'g', 'f', 'r', 'w'].map(
    key => `ctrl+${key}`,
  ),
  ...['n', 't', 'w', 'o', 'b', 'd', 'm', 'a', 'j', 'c', 'i', 'r', 'g', 'delete'].map(
    key => `ctrl+shift+${key}`,
  ),
  ...['1', '2', '3', '4', '5', '6', '7', '8', '9', 'tab', 'f4', 'f5'].map(key => `ctrl+${key}`),
  ...['f1', 'f3', 'f5', 'f6', 'f7', 'f12', 'alt+f', 'alt+e', 'alt+d', 'alt+home'],
];
