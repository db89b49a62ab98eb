import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFab } from '@ionic/angular/ion-fab';
import { IonFabButton } from '@ionic/angular/ion-fab-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import chevronForward from '@icons/chevron-forward.svg';
import locationOutline from '@icons/location-outline.svg';
import refresh from '@icons/refresh.svg';
import trashOutline from '@icons/trash-outline.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { PhotoDirective } from '@app/ui/image-preview/photo.directive';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { MapPage } from '@app/ui/map/map.page';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { RecordFormComponent } from '../record-form/record-form.component';
import { Register, listedIn } from './register';

addIcons({ add, chevronForward, locationOutline, refresh, trashOutline });

/** The things of one kind that stand in the secretariat in use. */
@Component({
  selector: 'app-register-list',
  imports: [
    IonButton,
    IonFab,
    IonFabButton,
    IonIcon,
    LoadStateComponent,
    PageComponent,
    PagedDirective,
    PhotoDirective,
  ],
  templateUrl: './register-list.component.html',
  styleUrl: './register-list.component.css',
})
export class RegisterListComponent<Row extends object> {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly owner = inject(SvmInUse).owner;

  readonly of = input.required<Register<Row>>();

  protected readonly rows = new Loaded<Row[]>([]);
  protected readonly search = signal('');
  protected readonly shown = computed(() => {
    const wanted = this.search().trim().toLowerCase();
    return this.rows.value().filter((row) => `${row[this.of().name] ?? ''}`.toLowerCase().includes(wanted));
  });

  protected readonly nameOf = (row: Row) => String(row[this.of().name] || 'No name');
  protected readonly idOf = (row: Row) => row[this.of().id] ?? row;

  protected load() {
    const [rte, post] = this.of().list(this.owner());
    return this.ask.load(this.rows, rte, { post, failed: 'Failed to fetch data' });
  }

  protected async add() {
    const { add } = this.of();
    if (typeof add === 'string') return this.screens.open(add);
    await this.modals.open(RecordFormComponent, { of: { ...add(), listed: listedIn(this.of()) } });
    return this.load();
  }

  protected open(row: Row) {
    return this.screens.open(this.of().details!, row);
  }

  protected enlarge(row: Row) {
    return this.modals.open(ImagePreviewComponent, { photos: this.of().photos!(row) });
  }

  protected locate(row: Row) {
    return this.modals.open(MapPage, {
      heading: 'Location',
      details: row,
      text: this.of().pin,
      opened: true,
    });
  }

  protected async remove(row: Row) {
    const question = `Do you really want to delete ${this.nameOf(row)}?`;
    if (!(await this.messages.confirm('Alert !!', question, 'Confirm'))) return;
    const name = this.nameOf(row);
    const texts = { name, done: 'Deleted successfully', failed: 'Failed to inactive data' };
    const options = { method: 'DELETE', from: row, says: true, ...texts } as const;
    const sent = await this.ask.send(this.of().removal!(row), undefined, options);
    await this.load();
    // The reply may have been lost, or a colleague was first.
    const isGone =
      this.rows.state() === 'ready' && !this.rows.value().some((it) => this.idOf(it) === this.idOf(row));
    if (!sent && isGone)
      this.messages.toast(texts.done, 3000, { header: name, outcome: 'success', sent: row });
  }
}
