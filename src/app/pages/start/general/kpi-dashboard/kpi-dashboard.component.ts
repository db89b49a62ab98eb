import { Component } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** A design sample: cards with made-up figures about the waste collection. */
@Component({
  selector: 'app-kpi-dashboard',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Key Figures" menu>
      <ion-card><p>Sanitation Supervisor: a layout with made-up figures</p></ion-card>
      @for (card of cards; track card.title) {
        <ion-card>
          <h2>
            {{ card.title }}
            <img src="assets/img/homeicons/calendar.png" alt="" />
          </h2>
          <div [style.--share]="card.tiles.length > 3 ? '40%' : '28%'">
            @for (tile of card.tiles; track tile.name) {
              <figure>
                <img [src]="'assets/img/homeicons/' + tile.icon + '.png'" alt="" />
                <b>{{ tile.count }}</b>
                <figcaption>{{ tile.name }}</figcaption>
              </figure>
            }
          </div>
        </ion-card>
      }
    </app-page>
  `,
  styles: `
    ion-card {
      padding: 12px 16px;
    }
    p {
      margin: 0;
      font-size: 1rem;
    }
    h2 {
      display: flex;
      justify-content: space-between;
      gap: 8px;
      margin: 0 0 12px;
      font-size: 1.0625rem;
      font-weight: 700;
    }
    img {
      width: 24px;
      height: 24px;
    }
    div {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(max(var(--share), 5rem * var(--app-zoom)), 1fr));
      gap: 12px 4px;
    }
    figure {
      display: grid;
      align-content: start;
      justify-items: center;
      margin: 0;
      text-align: center;
      font-size: 0.9375rem;
    }
    b {
      font-size: 1.375rem;
    }
  `,
})
export default class KpiDashboardComponent {
  protected readonly cards = [
    {
      title: 'Collection Today',
      tiles: [
        { icon: 'garbage-truck', count: 12, name: 'Vehicles' },
        { icon: 'garbage-truck', count: 34, name: 'Trips' },
        { icon: 'garbage', count: 21, name: 'Wet Tonnes' },
        { icon: 'garbage', count: 8, name: 'Dry Tonnes' },
      ],
    },
    {
      title: 'Gates This Week',
      tiles: [
        { icon: 'garbage-truck', count: 840, name: 'Visited' },
        { icon: 'garbage', count: 790, name: 'Collected' },
        { icon: 'garbage', count: 50, name: 'Missed' },
      ],
    },
  ];
}
