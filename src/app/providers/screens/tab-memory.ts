/** Prefix of the keys in session storage. Keys without it are kept when the login ends. */
const OPENED = 'opened ';

/** Keeps values for this tab until the login ends, even over a reload. If the storage is full, a value is dropped. */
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
