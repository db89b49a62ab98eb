// Shows a message instead of a blank page if the app can't start. tools/stable-names.mjs inlines it in index.html.
// Browsers from 2016 must be able to run this file.
(() => {
  const root = document.querySelector('app-root');
  const main = document.querySelector('link[rel=modulepreload]');
  const reload = () => {
    // WebKit remembers that a module failed to load, even after a reload, unless something else fetches the file.
    if (main && window.fetch) fetch(main.href);
    location.reload();
  };
  const showMessage = (english, telugu) => {
    // If the app is already on the screen, show no message: only a picture has failed to load. But replace the message
    // "The app is still loading".
    if (root.children.length && !root.querySelector('.app-late')) return;
    root.innerHTML = `<div class="app-instead"><div><p>${english}</p><p lang="te">${telugu}</p><button>Reload</button></div></div>`;
    root.querySelector('button').addEventListener('click', reload);
  };
  const showOutdated = () =>
    showMessage(
      'Please update your browser. On an Android phone, update “Android System WebView” and Chrome in the store.',
      'దయచేసి మీ బ్రౌజర్‌ను అప్‌డేట్ చేయండి.'
    );
  const showNotLoaded = () =>
    showMessage(
      'The app has not been loaded. Please check your connection.',
      'యాప్ లోడ్ కాలేదు. దయచేసి మీ కనెక్షన్‌ను తనిఖీ చేయండి.'
    );
  const showWhyFailed = () => {
    try {
      if (localStorage && sessionStorage) showOutdated();
    } catch (error) {
      showMessage(
        "The app can't open: your browser lets it save nothing. Allow cookies for this page in the browser's settings, then reload.",
        'యాప్ తెరవబడదు: బ్రౌజర్ దేనినీ సేవ్ చేయనివ్వడం లేదు. బ్రౌజర్ సెట్టింగ్‌లలో ఈ పేజీకి కుకీలను అనుమతించి, మళ్లీ లోడ్ చేయండి.'
      );
    }
  };
  // The `error` event of a script that can't be loaded doesn't bubble, so it has to be captured.
  addEventListener(
    'error',
    ({ target }) => (target === window ? showWhyFailed() : target.src && showNotLoaded()),
    true
  );
  // The app has started, but its first screen couldn't be loaded.
  addEventListener('not-loaded', () => {
    root.textContent = '';
    showNotLoaded();
    // The message has replaced the app, so the back button must reload the page.
    addEventListener('popstate', () => location.reload());
  });
  const showStillLoading = () =>
    showMessage(
      '<span class="app-late">The app is still loading.</span> If nothing comes, please check your connection.',
      'యాప్ ఇంకా లోడ్ అవుతోంది. ఏమీ రాకపోతే, దయచేసి మీ కనెక్షన్‌ను తనిఖీ చేయండి.'
    );
  setTimeout(showStillLoading, 8000);
  if (!('noModule' in HTMLScriptElement.prototype)) showOutdated();

  // Polyfills for the web views of cheap phones, and for the last browser versions of old computers.
  function addPolyfills(target, functions) {
    for (const [name, value] of Object.entries(functions))
      if (!(name in target))
        Object.defineProperty(target, name, { value, configurable: true, writable: true });
  }

  function at(i) {
    return this[i < 0 ? this.length + i : i];
  }

  addPolyfills(String.prototype, { at });
  addPolyfills(Array.prototype, {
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
  addPolyfills(Object, { hasOwn: (it, key) => Object.prototype.hasOwnProperty.call(it, key) });
  addPolyfills(AbortSignal, {
    timeout(ms) {
      const stop = new AbortController();
      setTimeout(() => stop.abort(), ms);
      return stop.signal;
    },
  });

  // Polyfill for `addEventListener(…, { signal })`: old browsers ignore the option, so they never remove the listener.
  let readsSignal = false;
  const probe = {
    get signal() {
      readsSignal = true;
      return undefined;
    },
  };
  addEventListener('', null, probe);
  const { addEventListener: addNativeListener } = EventTarget.prototype;
  if (!readsSignal)
    EventTarget.prototype.addEventListener = function (type, listener, options) {
      const { signal } = Object(options);
      if (signal && signal.aborted) return;
      addNativeListener.call(this, type, listener, options);
      if (signal)
        addNativeListener.call(signal, 'abort', () => this.removeEventListener(type, listener, options));
    };
})();
