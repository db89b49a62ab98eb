import {
  Component,
  Injector,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChildren,
} from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { SearchSelectComponent } from '@app/ui/search-select/search-select.component';
import { WardSvm } from './ward-svm';

/** Asks for a ward and one of its secretariats. */
@Component({
  selector: 'app-ward-svm',
  imports: [UI_COMPONENTS],
  template: `
    @let wardSvm = selection();
    <app-search-select
      idKey="wrd_id"
      nameKey="wrd_nm"
      [required]="alwaysNeedsWard() || wardSvm.needsWard()"
      [label]="'Select Ward' | translate"
      [options]="wardSvm.wards.value()"
      [loadable]="wardSvm.wards"
      [value]="wardSvm.ward() ?? null"
      [errors]="missingFields()[0] ? [{ kind: 'required', message: 'Please select the Ward' }] : []"
      [touched]="showsErrors()"
      (valueChange)="wardSvm.selectWard($event)"
    />
    <app-search-select
      required
      idKey="svm_id"
      nameKey="svm_nm"
      [label]="'Select Sachivalayam' | translate"
      [options]="wardSvm.svms.value()"
      [loadable]="wardSvm.svms"
      [value]="wardSvm.svm() ?? null"
      [errors]="missingFields()[1] ? [{ kind: 'required', message: 'Please select the Sachivalayam' }] : []"
      [touched]="showsErrors()"
      (valueChange)="wardSvm.selectSvm($event)"
    />
    @if (failedLists().length) {
      <p role="alert">
        Not all wards and Sachivalayams could be loaded.
        <ion-button fill="outline" (click)="reload()">Try Again</ion-button>
      </p>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    ion-button {
      flex: none;
    }
    p {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      margin: 0;
      color: var(--ion-color-danger);
    }
  `,
})
export class WardSvmComponent {
  private readonly injector = inject(Injector);

  readonly selection = input.required<WardSvm>();
  /** Whether everybody has to choose a ward, even users who work for a whole district. */
  readonly alwaysNeedsWard = input(false, { transform: booleanAttribute });

  protected readonly showsErrors = signal(false);
  protected readonly failedLists = computed(() =>
    [this.selection().wards, this.selection().svms].filter((it) => it.state() === 'failed'),
  );
  protected readonly missingFields = computed(() => [
    (this.alwaysNeedsWard() || this.selection().needsWard()) && !this.selection().ward(),
    !this.selection().svm(),
  ]);
  private readonly searchSelects = viewChildren(SearchSelectComponent);

  protected reload() {
    for (const list of this.failedLists()) list.reload?.();
  }

  /** Returns false and shows errors if a required field is empty. */
  complete(): boolean {
    this.showsErrors.set(true);
    const firstMissing = this.missingFields().indexOf(true);
    // Wait for the next render: until then, a loading overlay may prevent the focus.
    afterNextRender({ read: () => this.searchSelects()[firstMissing]?.focus() }, { injector: this.injector });
    return firstMissing < 0;
  }
}
