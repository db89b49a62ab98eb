import { bootstrapApplication } from '@angular/platform-browser';
import { setAssetPath } from '@ionic/core/components';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { keepToOwnServers } from './environments/policy';

keepToOwnServers();

// Icons that only the server names are read from there, one by one.
setAssetPath(new URL('assets/', document.baseURI).href);

bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
