import './ahead';
import { bootstrapApplication } from '@angular/platform-browser';
import { setAssetPath as setKitPath } from '@ionic/core/components';
import { setAssetPath as setIconPath } from 'ionicons/components';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { environment } from './environments/environment';

/** Whom the app talks to, and whose pictures and recordings it shows: itself and the servers of its settings. */
function limitServers() {
  const known = `'self' capacitor://localhost data: blob: ${environment.origin}`;
  const tiles = environment.tiles.replace('{s}', '*').split('{')[0];
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = `connect-src ${known}; media-src ${known}; img-src ${known} ${tiles}; frame-src 'none'`;
  document.head.append(policy);
}

limitServers();

// Icons that only the server names are read from there, one by one. Whichever package is first draws them.
for (const setPath of [setKitPath, setIconPath]) setPath(new URL('assets/', document.baseURI).href);

bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
