import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import chevronForward from '@icons/chevron-forward.svg';
import locationOutline from '@icons/location-outline.svg';
import refresh from '@icons/refresh.svg';
import trashOutline from '@icons/trash-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Loadable, removeRows } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { MapPage } from '@app/ui/map/map.page';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { SavableForm } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerSelection } from '../svm-choice/owner-selection';
import { SvmChoiceComponent } from '../svm-choice/svm-choice.component';
import { Register, recordListOf, createSharedEntry } from './register';

addIcons({ add, chevronForward, locationOutline, refresh, trashOutline });

@Component({
  selector: 'app-register-list',
  imports: [UI_COMPONENTS, SvmChoiceComponent],
  templateUrl: './register-list.component.html',
  styleUrl: './register-list.component.css',
})
export class RegisterListComponent<Row extends object> {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  protected readonly ownerSelection = ownerSelection();
  protected readonly owner = this.ownerSelection.owner;

  readonly register = input.required<Register<Row>>();

  private readonly page = viewChild.required(PageComponent);
  protected readonly rows = new Loadable<Row[]>([]);
  protected readonly search = signal('');
  protected readonly visibleRows = computed(() =>
    searchRows(this.rows.value(), this.search(), this.searchedTexts),
  );

  private readonly searchedTexts = (row: Row) => [row[this.register().name]];

  protected readonly nameOf = (row: Row) => String(row[this.register().name] || 'No name');
  protected readonly idOf = (row: Row) => row[this.register().id] ?? row;

  protected load() {
    if (!this.owner().svm_id) return undefined;
    const [rte, post] = this.register().list(this.owner());
    return this.api.load(this.rows, rte, { post, failed: 'Failed to fetch data' });
  }

  protected async add() {
    const { add } = this.register();
    if (typeof add === 'string') {
      this.revealNewEntry();
      return this.screens.open(add, { owner: this.owner() });
    }
    const form: SavableForm = {
      ...add(),
      owner: this.owner(),
      listWithNewRecord: recordListOf(this.register()),
      parent: 'none',
    };
    if (await this.modals.open(RecordFormComponent, { form })) this.revealNewEntry();
    return this.load();
  }

  private revealNewEntry() {
    this.search.set('');
    this.page().scrollToTop();
  }

  protected open(row: Row) {
    return this.screens.open(this.register().details!, { ...row, owner: this.owner() });
  }

  protected showPhotos(row: Row) {
    return this.modals.open(ImagePreviewComponent, { photos: this.register().photos!(row) });
  }

  protected showOnMap(row: Row) {
    return this.modals.open(MapPage, {
      heading: 'Location',
      details: row,
      text: this.register().pinText,
      opensPopupAtOnce: true,
      zoom: 16,
    });
  }

  protected async remove(row: Row) {
    const removed = await this.records.change({
      sender: row,
      record: createSharedEntry(this.register(), this.owner(), row),
      newValues: null,
      action: {
        heading: 'Alert !!',
        question: `Do you really want to delete ${this.nameOf(row)}?`,
        confirmLabel: 'Confirm',
      },
      request: () => [this.register().deleteRoute!(row), undefined, 'DELETE'],
      showsServerMessage: true,
      messageHeading: this.nameOf(row),
      done: 'Deleted successfully',
      failed: 'Failed to inactive data',
    });
    const { id } = this.register();
    if (removed) removeRows(this.rows, (it) => sameId(it[id], row[id]));
    await this.load();
  }
}
