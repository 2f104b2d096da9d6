/** For a name that somebody else has chosen: it may name a file, but no other folder. */
export function safeName(proposed: string): string {
  const last = proposed.split(/[\\/]/).at(-1) ?? '';
  // biome-ignore lint/suspicious/noControlCharactersInRegex: systems refuse them in names
  const name = last.replace(/[\u0000-\u001f<>:"|?*]/g, '_').trim();
  return ['', '.', '..'].includes(name) ? 'download' : name;
}
