// Keeps the app's own files. What goes to a server passes it by: through it, an upload couldn't tell its
// progress, nor the app how the server is spoken to.
addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url);
  if (origin !== location.origin || pathname.startsWith('/apiv1/')) event.stopImmediatePropagation();
});
importScripts('ngsw-worker.js');
