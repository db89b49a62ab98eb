import { Component, ElementRef, effect, input, model, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { search } from 'ionicons/icons';

addIcons({ search });

/** A screen's heading with its buttons; a search box takes their place. `start` marks what stands first. */
@Component({
  selector: 'app-search-toolbar',
  imports: [IonButton, IonButtons, IonIcon, IonSearchbar, IonTitle, IonToolbar, TranslatePipe],
  template: `
    <ion-toolbar>
      @if (searching()) {
        <ion-searchbar
          #box
          showCancelButton="always"
          placeholder="Search"
          [value]="search()"
          (ionInput)="search.set($event.detail.value ?? '')"
          (ionCancel)="close()"
        />
      } @else {
        <ion-buttons slot="start"><ng-content select="[start]" /></ion-buttons>
        <ion-title [class.long]="heading().length > 14"
          ><span>{{ heading() | translate }}</span></ion-title
        >
        <ion-buttons slot="end">
          <ion-button aria-label="Search" (click)="searching.set(true)">
            <ion-icon slot="icon-only" name="search" aria-hidden="true" />
          </ion-button>
          <ng-content />
        </ion-buttons>
      }
    </ion-toolbar>
  `,
  styles: `
    /* Two lines of a long heading rather than half of it. */
    span {
      display: inline-block;
      max-width: 100%;
      white-space: normal;
      line-height: 1.15;
    }
    .long {
      padding-inline: 8px;
      font-size: 1rem;
    }
  `,
})
export class SearchToolbarComponent {
  readonly heading = input.required<string>();
  readonly search = model('');

  protected readonly searching = signal(false);
  private readonly box = viewChild<unknown, ElementRef<HTMLIonSearchbarElement>>('box', { read: ElementRef });

  constructor() {
    effect(async () => (await this.box()?.nativeElement.getInputElement())?.focus());
  }

  protected close() {
    this.searching.set(false);
    this.search.set('');
  }
}
