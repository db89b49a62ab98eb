// The service worker caches only the app's own files. Requests to a server bypass it: otherwise the app would get no
// upload progress, and couldn't find out which HTTP version the server speaks.
addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url);
  if (origin !== location.origin || pathname.startsWith('/apiv1/')) event.stopImmediatePropagation();
});
importScripts('ngsw-worker.js');
