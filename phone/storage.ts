/** A `Storage` whose items are kept in a map, so that web views of one origin can each have their own. */
export function storageOf(items: Map<string, string>): Storage {
  const methods: Omit<Storage, 'length'> = {
    // `??` and not `||`, so that a stored empty string comes back as itself and only a missing key
    // gives null.
    getItem: (key: string) => items.get(String(key)) ?? null,
    setItem: (key: string, value: string) => void items.set(String(key), String(value)),
    removeItem: (key: string) => void items.delete(String(key)),
    clear: () => items.clear(),
    key: (place: number) => [...items.keys()][place] ?? null,
  };
  return new Proxy(methods as Storage, {
    get: (_, key) => {
      if (key === 'length') return items.size;
      // Methods go before items: an item named `clear` can be read only through `getItem`.
      if (typeof key === 'symbol' || key in methods) return Reflect.get(methods, key);
      return items.get(key);
    },
    set: (_, key, value) => Boolean(items.set(String(key), String(value))),
    has: (_, key) => key in methods || items.has(String(key)),
    // A false result would throw in strict code, so deleting a missing key must also report
    // success.
    deleteProperty: (_, key) => items.delete(String(key)) || true,
    ownKeys: () => [...items.keys()],
    // `Object.keys` lists only what is enumerable here, and a proxy must call a property
    // configurable when its target lacks it.
    getOwnPropertyDescriptor: (_, key) => {
      const value = items.get(String(key));
      return value === undefined
        ? undefined
        : { value, writable: true, enumerable: true, configurable: true };
    },
  });
}
