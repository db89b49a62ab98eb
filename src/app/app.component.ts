import { Component, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { ApiService } from './providers/api-service/api.service';
import { LoadingComponent } from './ui/loading/loading.component';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet, LoadingComponent],
  template: `
    <ion-app>
      <ion-router-outlet />
      @if (loading()) {
        <app-loading />
      }
    </ion-app>
  `,
})
export class AppComponent {
  protected readonly loading = inject(ApiService).getLoadingCtrl();
}
