const windowsRoot = /^(?:[a-z]:[\\/]|\\\\)/i;

/** Collections come from any system, and so do the directories that are chosen for them. */
export const isAbsolutePath = (path: string): boolean => path.startsWith('/') || windowsRoot.test(path);

/** A relative path in the directory, written as the directory is. */
export function pathIn(directory: string | undefined, path: string): string {
  if (!directory || isAbsolutePath(path)) return path;
  const isWindows = windowsRoot.test(directory);
  const separator = isWindows ? '\\' : '/';
  const [root = ''] = isWindows ? (/^(?:[a-z]:|\\\\)/i.exec(directory) ?? []) : [''];
  const signs = isWindows ? /[\\/]+/ : /\/+/;
  const parts: string[] = [];
  for (const part of [...directory.slice(root.length).split(signs), ...path.split(signs)]) {
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return root === '\\\\' ? root + parts.join(separator) : root + separator + parts.join(separator);
}
