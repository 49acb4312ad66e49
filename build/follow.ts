import { type FSWatcher, readdirSync, watch } from 'node:fs';
import { join, sep } from 'node:path';

/**
 * Tells of whatever changes in a folder, however deep. Each folder has a watcher of its own: Node.js 20 would watch
 * every file instead, and lose those that an editor replaces.
 */
export function followFolder(top: string, tell: (path: string) => void): void {
  const watchers = new Map<string, FSWatcher>();
  follow(top);

  function follow(folder: string): void {
    const watcher = watch(folder, (event, name) => {
      const path = join(folder, name ?? '');
      tell(path);
      if (event === 'rename') followAnew(path);
    });
    watchers.set(folder, watcher);
    watcher.on('error', () => forget(folder));
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      if (entry.isDirectory()) follow(join(folder, entry.name));
    }
  }

  function followAnew(path: string): void {
    forget(path);
    try {
      follow(path);
    } catch {
      // It is a file, or gone.
      forget(path);
    }
  }

  function forget(path: string): void {
    for (const [folder, watcher] of watchers) {
      if (folder !== path && !folder.startsWith(path + sep)) continue;
      watcher.close();
      watchers.delete(folder);
    }
  }
}
