import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Api } from '@app/providers/api-service/api';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { ClusterItem, apartmentsOf, clustersOf } from '@app/town/doors/doors';
import { ownerHere } from '@app/town/svm-choice/owner-here';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { BLOCKS } from '@app/ui/blocks';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { ApartmentItem } from '../apartments.records';
import { AddApartmentComponent } from './add-apartment.component';

addIcons({ add });

@Component({
  selector: 'app-apartmentlst',
  imports: [BLOCKS, SvmChoiceComponent],
  templateUrl: './apartmentlst.component.html',
  styleUrl: './apartmentlst.component.css',
})
export default class ApartmentlstComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly inUse = inject(CurrentSecretariat);
  protected readonly here = ownerHere();
  protected readonly svm_id = computed(() => this.inUse.own()?.svm_id ?? this.here.owner().svm_id);

  /** Loaded in advance, so that the form for a new apartment opens without delay. */
  private readonly clusters = new Loadable<ClusterItem[]>([]);
  protected readonly search = signal('');
  protected readonly apartments = new Loadable<ApartmentItem[]>([]);
  protected readonly shown = computed(() =>
    matching(this.apartments.value(), this.search(), (it) => [it.aprtmnt_nm]),
  );

  protected enter() {
    const svm_id = this.svm_id();
    if (!svm_id) return;
    this.api.load(this.clusters, clustersOf(svm_id), { quiet: true });
    this.load(svm_id);
  }

  private load(svm_id: number) {
    return this.api.load(this.apartments, apartmentsOf(svm_id));
  }

  protected open(apartment: ApartmentItem) {
    return this.screens.open('/apartments/details', apartment);
  }

  protected async add() {
    const svm_id = this.svm_id()!;
    await this.modals.open(AddApartmentComponent, { svm_id, clusters: this.clusters });
    await this.load(svm_id);
  }
}
