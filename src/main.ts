import { bootstrapApplication } from '@angular/platform-browser';
import { setAssetPath } from '@ionic/core/components';
import { AppComponent } from '@app/app.component';
import { appConfig } from '@app/app.config';
import { environment } from './environments/environment';
import { originOf } from './environments/origin';

/** The app talks to itself and to the servers among its settings, and shows nobody else's pictures. */
function keepToKnownServers() {
  const servers = Object.values(environment).map((setting) => originOf(String(setting)));
  const known = `'self' capacitor://localhost data: blob: ${servers.join(' ')}`;
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = `connect-src ${known}; img-src ${known}; media-src ${known}; frame-src 'none'`;
  document.head.append(policy);
}

keepToKnownServers();

// Icons that only the server names are read from there, one by one.
setAssetPath(new URL('assets/', document.baseURI).href);

// In place of a white page, src/missing.js says why.
bootstrapApplication(AppComponent, appConfig).catch((error) =>
  setTimeout(() => {
    throw error;
  }),
);
