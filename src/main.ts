import './ahead';
import { bootstrapApplication } from '@angular/platform-browser';
import { setAssetPath as setKitPath } from '@ionic/core/components';
import { setAssetPath as setIconPath } from 'ionicons/components';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';

// Icons that only the server names are read from there, one by one. Whichever package is first draws them.
for (const setPath of [setKitPath, setIconPath]) setPath(new URL('assets/', document.baseURI).href);

bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
