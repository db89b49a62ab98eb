// Runs before the app. Where that can't start, it says so in place of a white page.
(() => {
  const root = document.querySelector('app-root');
  const UPDATE = `
  <p style="margin: 30vh 24px; font: 20px/1.5 sans-serif; text-align: center">
    Please update your browser. On an Android phone, update “Android System WebView” and Chrome in the store.<br /><br />
    దయచేసి మీ బ్రౌజర్‌ను అప్‌డేట్ చేయండి.
  </p>`;
  const tell = () => root.children.length || (root.innerHTML = UPDATE);
  addEventListener('error', tell);
  if (!('noModule' in HTMLScriptElement.prototype)) tell();

  // Small functions that the web views of cheap phones lack, and the last browsers of old computers.
  function add(to, functions) {
    for (const [name, value] of Object.entries(functions))
      if (!(name in to)) Object.defineProperty(to, name, { value, configurable: true, writable: true });
  }

  function at(i) {
    return this[i < 0 ? this.length + i : i];
  }

  add(String.prototype, { at });
  add(Array.prototype, {
    at,
    findLastIndex(test) {
      let i = this.length;
      while (i-- && !test(this[i], i, this));
      return i;
    },
    findLast(test) {
      return this[this.findLastIndex(test)];
    },
    toReversed() {
      return [...this].reverse();
    },
    toSorted(order) {
      return [...this].sort(order);
    },
  });
  add(Object, { hasOwn: (it, key) => Object.prototype.hasOwnProperty.call(it, key) });
  add(AbortSignal, {
    timeout(ms) {
      const stop = new AbortController();
      setTimeout(() => stop.abort(), ms);
      return stop.signal;
    },
  });
})();
