const KEY_PREFIX = 'opened ';

/** Values in session storage: they survive a reload, but not the end of the login. */
export const tabMemory = {
  read: <T>(name: string): T | null => JSON.parse(sessionStorage.getItem(`${KEY_PREFIX}${name}`) ?? 'null'),

  write(name: string, value: unknown) {
    try {
      sessionStorage.setItem(`${KEY_PREFIX}${name}`, JSON.stringify(value));
    } catch {
      sessionStorage.removeItem(`${KEY_PREFIX}${name}`);
    }
  },

  clear() {
    const opened = Object.keys(sessionStorage).filter((key) => key.startsWith(KEY_PREFIX));
    for (const key of opened) sessionStorage.removeItem(key);
  },
};
