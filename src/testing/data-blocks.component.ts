import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { Loadable } from '@app/providers/loadable';
import { DayFiguresComponent } from '@app/ui/day-figures/day-figures.component';
import { DayPickerComponent } from '@app/ui/day-picker/day-picker.component';
import { formatDate, localDay } from '@app/providers/days';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Field, Values, toLabelRows } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { Mark } from '@app/ui/month/marked-days.component';
import { MonthCalendarComponent } from '@app/ui/month/month-calendar.component';
import { MonthPopupComponent } from '@app/ui/month/month-popup.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { ShowMoreComponent } from '@app/ui/show-more/show-more.component';
import { formatNumber } from '@app/ui/sums';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';

interface Staff {
  ulb_nm: string;
  tot_emp: number;
  prsnt_ct?: number;
  late_ct: number;
}

const AREA_NAMES = ['Gandhi Nagar', 'పాత బస్తీ-2', 'Sri Potti Sriramulu Nellore Town Municipality', 'Lake View'];
const ATTENDED_MARK: Mark = { label: 'Attended', symbol: '✓', tone: 'success' };
const ABSENT_MARK: Mark = { label: 'Not Attended', symbol: '✗', tone: 'danger' };
const LEAVE_MARK: Mark = { label: 'Leave', symbol: 'Leave', tone: 'warning' };

@Component({
  selector: 'app-data-blocks',
  imports: [
    AreaTableComponent,
    DayFiguresComponent,
    DayPickerComponent,
    FieldsComponent,
    IonButton,
    TextFieldComponent,
    LabelRowsComponent,
    MonthCalendarComponent,
    SegmentsComponent,
    ShowMoreComponent,
  ],
  template: `
    <h2 class="app-heading">DayPicker as a line</h2>
    <app-day-picker
      asFilter
      [max]="today"
      [defaultDaysAgo]="1"
      [(value)]="day"
      (confirmed)="loadedDay.set(formatDate(day()))"
    />
    <p class="text">Rows of {{ loadedDay() }}. Collected: ₹ {{ formatNumber(12500000) }}</p>

    <h2 class="app-heading">DayFigures</h2>
    <app-day-figures heading="Attendance" [loadable]="totals" [figures]="figures" [(day)]="day" />

    <h2 class="app-heading">Segments</h2>
    <app-segments
      [labels]="{
        Attended: 'Attended [1204]',
        Not_Attended: 'Not Attended [17]',
        Escalation: 'Week off [3]',
      }"
      [(value)]="view"
    />

    <h2 class="app-heading">Fields</h2>
    <app-label-rows hasColons [rows]="lampRows()" />
    <app-fields
      #fields
      class="text"
      [fields]="lampFields"
      [optionsByKey]="lampOptions"
      [(values)]="lampValues"
    />
    <ion-button class="app-next" expand="block" (click)="fields.complete() && lampValues.set({})"
      >Add street light</ion-button
    >

    <ion-button class="app-next" fill="outline" expand="block" (click)="openForm()">RecordForm</ion-button>

    <h2 class="app-heading">MonthCalendar, MonthPopup</h2>
    <app-month-calendar class="text" earliest="2022-01" [marks]="marks" [legend]="[attended, leave]" />
    <ion-button class="app-next" fill="outline" expand="block" (click)="openMonth()">One month</ion-button>

    <h2 class="app-heading">AreaTable</h2>
    <app-text-field type="search" label="Search" [(value)]="search" />
    <app-area-table
      [heading]="selectedTown() ? 'Sachivalayam wise Attendance' : 'ULB wise Attendance'"
      [parentName]="selectedTown() && 'ULB : ' + selectedTown()"
      [columns]="selectedTown() ? secretariatColumns : townColumns"
      [rows]="rows"
      [search]="search()"
      [isLowestLevel]="!!selectedTown()"
      (opened)="selectedTown.set($event.ulb_nm)"
      (back)="selectedTown.set('')"
    />
    <app-show-more />
  `,
  styles: `
    .text {
      margin: 0 16px;
    }
  `,
})
export class DataBlocksComponent {
  private readonly modals = inject(Modals);

  protected readonly formatDate = formatDate;
  protected readonly formatNumber = formatNumber;
  protected readonly attended = ATTENDED_MARK;
  protected readonly leave = LEAVE_MARK;

  protected readonly today = localDay();
  protected readonly day = signal(localDay(1));
  protected readonly loadedDay = signal(formatDate(this.day()));

  protected readonly totals = new Loadable<unknown>([]);
  protected readonly figures = Object.entries({ Total: 1204, Present: 1184, Absent: 17, 'Week off': 3 }).map(
    ([label, value]) => ({ label, value }),
  );

  protected readonly view = signal<'Attended' | 'Not_Attended' | 'Escalation'>('Attended');

  protected readonly lampFields: Field[] = [
    { key: 'strt_lght_nu', label: 'Street light number', required: 'Enter Street Light Number' },
    { key: 'wtg', label: 'Wattage', kind: 'number' },
    { key: 'pstn_id', label: 'Position', kind: 'choice', required: 'Select Position' },
    { key: 'wrkng', label: 'Working', kind: 'yes/no', required: 'Select Working' },
    {
      key: 'typ',
      label: 'Type',
      kind: 'choice',
      options: [
        { id: 1, name: 'Led' },
        { id: 2, name: 'Conventional' },
      ],
    },
    { key: 'why', label: 'పని చేయకపోవడానికి కారణం', kind: 'lines', isVisible: ({ wrkng }) => wrkng === 2 },
    { key: 'fnd', label: 'Found on', kind: 'date' },
    { key: 'prty_in', label: 'Priority', kind: 'box' },
  ];
  protected readonly lampOptions = {
    pstn_id: ['Left', 'Right', 'Median', 'Junction', 'మధ్య'].map((name, i) => ({ id: i + 1, name })),
  };
  protected readonly lampValues = signal<Values>({ strt_lght_nu: 'SL-12', pstn_id: '3', wrkng: 1 });
  protected readonly lampRows = computed(() =>
    toLabelRows(this.lampFields, this.lampValues(), this.lampOptions),
  );

  protected readonly marks = Object.fromEntries(
    Array.from({ length: 20 }, (_, i) => [localDay(i), i % 7 === 4 ? LEAVE_MARK : ATTENDED_MARK]),
  );

  protected readonly search = signal('');
  protected readonly selectedTown = signal('');
  protected readonly rows = Array.from({ length: 5000 }, (_, i): Staff => {
    const tot_emp = 20 + ((i * 37) % 1300);
    return { ulb_nm: AREA_NAMES[i % 4], tot_emp, prsnt_ct: i % 5 ? tot_emp - 7 : undefined, late_ct: i % 3 };
  });
  protected readonly townColumns: AreaColumn<Staff>[] = [
    ['ULB', 'ulb_nm'],
    ['Total', 'tot_emp'],
    ['Attended', 'prsnt_ct'],
    ['%', ({ tot_emp, prsnt_ct }) => `${Math.round(((prsnt_ct ?? 0) / tot_emp) * 100)}%`],
  ];
  protected readonly secretariatColumns: AreaColumn<Staff>[] = [
    ['Sachivalayam', 'ulb_nm'],
    ['Total Households', ({ tot_emp }) => formatNumber(tot_emp * 9000)],
    ['Waste Collected Households', 'tot_emp'],
    ['Waste Segregation Households', 'prsnt_ct'],
    ['Late', 'late_ct', 'danger'],
    ['In-Time', () => '08:14'],
    ['%', () => '66.67%'],
  ];

  protected openForm() {
    const of: SavableForm = {
      name: 'lamp',
      heading: 'RecordForm',
      submitLabel: 'Save',
      record: { ...this.lampValues(), lat: 16.506, lng: 80.628 },
      fields: this.lampFields.slice(0, 3),
      movablePins: [{ name: 'Lamp', lat: 'lat', lng: 'lng' }],
      photos: [{ caption: 'Long View', photo: 'lng_img_tx' }],
      findIncompleteReason: ({ lng_img_tx }) => (lng_img_tx ? undefined : 'Add long image'),
      request: (lamp) => ['lamps', lamp],
      texts: { done: 'Saved' },
      parent: 'none',
      listWithNewRecord: () => ({
        rte: 'lamps',
        idOf: (lamp) => lamp['id'],
        nameOf: (lamp) => `${lamp['lng_img_tx']}`,
      }),
    };
    return this.modals.open(RecordFormComponent, { form: of });
  }

  protected openMonth() {
    return this.modals.open(MonthPopupComponent, {
      heading: 'Attendance',
      rows: [
        ['Employ Name', 'Venkata <b>Satyanarayana</b> Murthy'],
        ['Mobile number', 'NA'],
      ],
      title: 'Attendance overall Month',
      legend: [ATTENDED_MARK, ABSENT_MARK],
      days: Array.from({ length: 31 }, (_, i) => ({
        text: String(i + 1),
        mark: i > 24 ? undefined : i % 6 ? ATTENDED_MARK : ABSENT_MARK,
      })),
    });
  }
}
