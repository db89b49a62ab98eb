import { bootstrapApplication } from '@angular/platform-browser';
import { setAssetPath } from '@ionic/core/components';
import { AppComponent } from '@app/app.component';
import { appConfig } from '@app/app.config';
import { environment } from './environments/environment';

/** Content security policy: requests only to the app itself and to the servers in its settings. */
function allowOnlyKnownServers() {
  const { origin, collection } = environment;
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = `connect-src 'self' capacitor://localhost data: blob: ${origin} ${collection}; frame-src 'none'`;
  document.head.append(policy);
}

allowOnlyKnownServers();

// The server's menu can name icons that aren't bundled. The UI kit loads these from `assets/`, one by one.
setAssetPath(new URL('assets/', document.baseURI).href);

// Rethrown outside the promise: src/missing.js listens for it, and shows a message instead of a blank page.
bootstrapApplication(AppComponent, appConfig).catch((error) =>
  setTimeout(() => {
    throw error;
  }),
);
