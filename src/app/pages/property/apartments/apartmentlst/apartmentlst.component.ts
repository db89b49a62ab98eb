import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Api } from '@app/providers/api-service/api';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { ClusterItem, apartmentsRoute, clustersRoute } from '@app/town/doors/doors';
import { ownerSelection } from '@app/town/svm-choice/owner-selection';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { ApartmentItem } from '../apartments.records';
import { AddApartmentComponent } from './add-apartment.component';

addIcons({ add });

@Component({
  selector: 'app-apartmentlst',
  imports: [UI_COMPONENTS, SvmChoiceComponent],
  templateUrl: './apartmentlst.component.html',
  styleUrl: './apartmentlst.component.css',
})
export default class ApartmentlstComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly currentSecretariat = inject(CurrentSecretariat);
  protected readonly secretariatSelection = ownerSelection();
  protected readonly svm_id = computed(
    () => this.currentSecretariat.ownSvm()?.svm_id ?? this.secretariatSelection.owner().svm_id,
  );

  /** Loaded in advance, so that the form for a new apartment opens without delay. */
  private readonly clusters = new Loadable<ClusterItem[]>([]);
  protected readonly search = signal('');
  protected readonly apartments = new Loadable<ApartmentItem[]>([]);
  protected readonly visibleApartments = computed(() =>
    searchRows(this.apartments.value(), this.search(), (it) => [it.aprtmnt_nm]),
  );

  protected loadLists() {
    const svm_id = this.svm_id();
    if (!svm_id) return;
    this.api.load(this.clusters, clustersRoute(svm_id), { quiet: true });
    this.loadApartments(svm_id);
  }

  private loadApartments(svm_id: number) {
    return this.api.load(this.apartments, apartmentsRoute(svm_id));
  }

  protected open(apartment: ApartmentItem) {
    return this.screens.open('/apartments/details', apartment);
  }

  protected async add() {
    const svm_id = this.svm_id()!;
    await this.modals.open(AddApartmentComponent, { svm_id, clusters: this.clusters });
    await this.loadApartments(svm_id);
  }
}
