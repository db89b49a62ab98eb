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
import { BLOCKS } from '@app/ui/blocks';
import { SearchSelectComponent } from '@app/ui/search-select/search-select.component';
import { WardSvm } from './ward-svm';

/** Asks for a ward and one of its secretariats. */
@Component({
  selector: 'app-ward-svm',
  imports: [BLOCKS],
  template: `
    @let its = chosen();
    <app-search-select
      idKey="wrd_id"
      nameKey="wrd_nm"
      [required]="always() || its.asksWard()"
      [label]="'Select Ward' | translate"
      [options]="its.wards.value()"
      [loadable]="its.wards"
      [value]="its.ward() ?? null"
      [errors]="missing()[0] ? [{ kind: 'required', message: 'Please select the Ward' }] : []"
      [touched]="asked()"
      (valueChange)="its.pickWard($event)"
    />
    <app-search-select
      required
      idKey="svm_id"
      nameKey="svm_nm"
      [label]="'Select Sachivalayam' | translate"
      [options]="its.svms.value()"
      [loadable]="its.svms"
      [value]="its.svm() ?? null"
      [errors]="missing()[1] ? [{ kind: 'required', message: 'Please select the Sachivalayam' }] : []"
      [touched]="asked()"
      (valueChange)="its.pickSvm($event)"
    />
    @if (failed().length) {
      <p role="alert">
        Not all wards and Sachivalayams could be loaded.
        <ion-button fill="outline" (click)="loadAgain()">Try Again</ion-button>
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

  readonly chosen = input.required<WardSvm>();
  /** Whether everybody has to choose a ward, even users who work for a whole district. */
  readonly always = input(false, { transform: booleanAttribute });

  protected readonly asked = signal(false);
  protected readonly failed = computed(() =>
    [this.chosen().wards, this.chosen().svms].filter((it) => it.state() === 'failed'),
  );
  protected readonly missing = computed(() => [
    (this.always() || this.chosen().asksWard()) && !this.chosen().ward(),
    !this.chosen().svm(),
  ]);
  private readonly selects = viewChildren(SearchSelectComponent);

  protected loadAgain() {
    for (const list of this.failed()) list.reload?.();
  }

  /** Returns false and shows errors if a required field is empty. */
  complete(): boolean {
    this.asked.set(true);
    const firstMissing = this.missing().indexOf(true);
    // Wait for the next render: until then, a loading overlay may prevent the focus.
    afterNextRender({ read: () => this.selects()[firstMissing]?.focus() }, { injector: this.injector });
    return firstMissing < 0;
  }
}
