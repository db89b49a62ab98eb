import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { calendarOutline, camera } from 'ionicons/icons';
import { Messages } from '../../../providers/api-service/messages';
import { localDay, writtenDay } from '../../../ui/days';
import { MonthCalendarComponent } from '../../../ui/month/month-calendar.component';
import { PageComponent } from '../../../ui/page/page.component';

addIcons({ calendarOutline, camera });

/** The day's photos on coming and going, and the month. Photos are taken at the designated locations only. */
@Component({
  selector: 'app-employeattendance',
  imports: [IonButton, IonIcon, MonthCalendarComponent, PageComponent],
  template: `
    <app-page menu heading="Selfie">
      <span end class="day">
        <ion-icon name="calendar-outline" aria-hidden="true" />
        {{ today }}
      </span>
      <div class="tiles">
        @for (name of ['Check In', 'Check Out']; track name) {
          <div>
            <button type="button" class="app-choice" (click)="openUploadOptns()">
              <span class="app-label required">{{ name }}</span>
              <ion-icon name="camera" aria-hidden="true" />
            </button>
            <ion-button expand="block" [attr.aria-label]="'Save ' + name" (click)="save()">Save</ion-button>
          </div>
        }
      </div>
      <h2 class="app-heading">Monthly Checkin Details</h2>
      <app-month-calendar earliest="2022-01" [marks]="{}" [legend]="[]" />
    </app-page>
  `,
  styles: `
    .day {
      display: flex;
      align-items: center;
      gap: 8px;
      margin-inline-end: 16px;
    }
    .tiles {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 12px;
      margin: 16px;
    }
    .app-choice {
      width: 100%;
      justify-content: center;
    }
    h2 {
      text-align: center;
    }
    app-month-calendar {
      margin: 0 16px 16px;
    }
  `,
})
export class EmployeattendanceComponent {
  private readonly messages = inject(Messages);

  protected readonly today = writtenDay(localDay());

  protected openUploadOptns() {
    return this.messages.tell('Out of location', 'You can chekin only your designated locations ');
  }

  protected save() {
    return this.messages.tell('Form Alert!', 'Please upload image.');
  }
}
