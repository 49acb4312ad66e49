/**
 * Adds functions that browsers of the oldest phones lack: the build turns new syntax into old, but adds none. What runs
 * before the shell does without them, as the loader and the first questions to the mall do.
 */
function add(home: object, functions: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(functions))
    if (!(name in home)) Object.defineProperty(home, name, { value, configurable: true, writable: true });
}

add(Object, {
  fromEntries(entries: Iterable<[string, unknown]>): object {
    const made = {};
    // Written in another way, a parameter named `__proto__` would be more than a field.
    for (const [name, value] of entries)
      Object.defineProperty(made, name, { value, configurable: true, enumerable: true, writable: true });
    return made;
  },
});

add(Array.prototype, {
  flat(this: unknown[], depth = 1): unknown[] {
    const all: unknown[] = [];
    for (const item of this) {
      if (!Array.isArray(item)) all.push(item);
      else for (const inner of depth > 1 ? item.flat(depth - 1) : item) all.push(inner);
    }
    return all;
  },
  flatMap(this: unknown[], act: (item: unknown, place: number, all: unknown[]) => unknown): unknown[] {
    const made = this.map(act);
    return made.flat();
  },
});

add(Promise, {
  allSettled: (all: Iterable<unknown>) =>
    Promise.all(
      [...all].map((one) =>
        Promise.resolve(one).then(
          (value) => ({ status: 'fulfilled', value }),
          (reason) => ({ status: 'rejected', reason }),
        ),
      ),
    ),
});

add(window, {
  queueMicrotask(act: () => void): void {
    Promise.resolve()
      .then(act)
      .catch((reason) => {
        // Nobody waits for it: the fault belongs to the page.
        setTimeout(() => {
          throw reason;
        });
      });
  },
});

add(Element.prototype, {
  toggleAttribute(this: Element, name: string, force = !this.hasAttribute(name)): boolean {
    if (!force) this.removeAttribute(name);
    else if (!this.hasAttribute(name)) this.setAttribute(name, '');
    return force;
  },
});

add(Blob.prototype, {
  arrayBuffer(this: Blob): Promise<ArrayBuffer> {
    return new Response(this).arrayBuffer();
  },
  text(this: Blob): Promise<string> {
    return new Response(this).text();
  },
});
