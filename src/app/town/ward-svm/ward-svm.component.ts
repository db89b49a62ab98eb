import { Component, OnInit, computed, inject, input, model, output, signal, viewChild } from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Ask } from '../../providers/api-service/ask';
import { isAt } from '../../providers/api-service/roles';
import { sameId } from '../../providers/api-service/same-id';
import { Session } from '../../providers/api-service/session';
import { SvmItem } from '../../providers/api-service/session.records';
import { GrievancesData } from '../tickets/grievances-data';
import { SearchSelectComponent } from '../../ui/search-select/search-select.component';

export interface Ward {
  wrd_id: number;
  wrd_nm: string;
  /** number */
  wrd_nu?: number | string;
}

/** A ward and one of its secretariats, for `[formField]`; the value is the secretariat. Begins with the user's own. */
@Component({
  selector: 'app-ward-svm',
  imports: [SearchSelectComponent, TranslatePipe],
  template: `
    <app-search-select
      required
      idKey="wrd_id"
      nameKey="wrd_nm"
      [label]="'Select Ward' | translate"
      [options]="wards()"
      [value]="ward()"
      (valueChange)="choose($event)"
    />
    <app-search-select
      #svm
      required
      idKey="svm_id"
      nameKey="svm_nm"
      [label]="'Select Sachivalayam' | translate"
      [options]="svms()"
      [(value)]="value"
      [errors]="errors()"
      [touched]="touched()"
      (touch)="touch.emit()"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class WardSvmComponent implements FormValueControl<SvmItem | null>, OnInit {
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly session = inject(Session);

  readonly value = model<SvmItem | null>(null);
  readonly ward = model<Ward | null>(null);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  protected readonly wards = signal<Ward[]>([]);
  private readonly ofWard = signal<SvmItem[]>([]);
  private readonly ofDistrict = signal<SvmItem[]>([]);
  protected readonly svms = computed(() => (this.ofWard().length ? this.ofWard() : this.ofDistrict()));

  private readonly svm = viewChild.required<SearchSelectComponent<SvmItem>>('svm');

  ngOnInit() {
    this.loadWards();
    this.loadDistrict();
  }

  focus() {
    this.svm().focus();
  }

  /** Takes a ward, and of its secretariats the user's own, else the one that was chosen before. */
  protected async choose(ward: Ward | null) {
    this.ward.set(ward);
    this.ofWard.set([]);
    if (!ward) return;
    const request = this.data.schvlymFnctn<SvmItem[]>(ward);
    const svms = await this.ask.data(request, { latest: this.ofWard, overlay: false, refused: '' });
    if (!svms?.length) return;
    this.ofWard.set(svms);
    const among = (id?: number) => svms.find(({ svm_id }) => sameId(svm_id, id));
    const only = svms.length === 1 ? svms[0] : null;
    this.value.set(among(this.session.workplace()?.svm_id) ?? among(this.value()?.svm_id) ?? only);
  }

  private async loadWards() {
    const wrd_id = this.session.workplace()?.wrd_id;
    const wards = await this.ask.data(this.data.getWards<Ward[]>(), { overlay: false, refused: '' });
    // The user's own ward is known without its name.
    if (!wards) return this.ward.set(wrd_id ? { wrd_id, wrd_nm: '' } : null);
    this.wards.set(wards);
    const own = wards.find((it) => sameId(it.wrd_id, wrd_id));
    return own && this.choose(own);
  }

  /** The place of a district user holds the ids of its secretariats in place of one. */
  private async loadDistrict() {
    const ids: unknown = this.session.workplace()?.svm_id;
    if (!isAt('district', this.session.role()) || !ids || typeof ids === 'number') return;
    const request = this.data.getSiSvmLst<SvmItem[]>('open/svmLst', ids);
    this.ofDistrict.set((await this.ask.data(request, { overlay: false, refused: '' })) ?? []);
  }
}
