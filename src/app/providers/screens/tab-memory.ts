const OPENED = 'opened ';

/** Values in session storage: they survive a reload, but not the end of the login. */
export const tabMemory = {
  read: <T>(name: string): T | null => JSON.parse(sessionStorage.getItem(`${OPENED}${name}`) ?? 'null'),

  keep(name: string, value: unknown) {
    try {
      sessionStorage.setItem(`${OPENED}${name}`, JSON.stringify(value));
    } catch {
      sessionStorage.removeItem(`${OPENED}${name}`);
    }
  },

  clear() {
    const opened = Object.keys(sessionStorage).filter((key) => key.startsWith(OPENED));
    for (const key of opened) sessionStorage.removeItem(key);
  },
};
