/** Begins the keys: other texts of the session storage outlive the session. */
const OPENED = 'opened ';

/** What this tab remembers until the session ends, also when its page is loaded anew; as long as there is room. */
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
