import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { FieldErrorComponent } from '../field-error/field-error.component';
import { LoadNoteComponent } from '../load-state/load-note.component';
import { LoadStateComponent } from '../load-state/load-state.component';
import { SearchSelectComponent } from '../search-select/search-select.component';
import { Option } from './fields';

/** A field to choose an option. The value is its id. With `asRadioButtons`, shows radio buttons, not a searchable list. */
@Component({
  selector: 'app-choice',
  imports: [
    FieldErrorComponent,
    IonRadio,
    IonRadioGroup,
    LoadNoteComponent,
    LoadStateComponent,
    SearchSelectComponent,
    TranslatePipe,
  ],
  template: `
    @if (asRadioButtons()) {
      <fieldset #group>
        <legend class="app-label" [class.required]="required()">{{ label() }}</legend>
        <ion-radio-group [value]="selectedOption()?.id" (ionChange)="value.set($event.detail.value)">
          @for (option of options(); track option.id) {
            <ion-radio labelPlacement="end" justify="start" [value]="option.id">{{
              option.name || '–' | translate
            }}</ion-radio>
          }
        </ion-radio-group>
        @if (loadable(); as list) {
          @if (!options().length) {
            <app-load-state [loadable]="list" />
          } @else if (list.isEmpty()) {
            <!-- Only the form's own options, such as "All", are there. This note says that others are missing. -->
            <app-load-note [loadable]="list" />
          }
        }
      </fieldset>
      <app-field-error [field]="group" [errors]="errors()" [touched]="touched()" />
    } @else {
      <app-search-select
        idKey="id"
        nameKey="name"
        [label]="label()"
        [placeholder]="placeholder()"
        [options]="options()"
        [loadable]="loadable()"
        [value]="selectedOption()"
        [required]="required()"
        [errors]="errors()"
        [touched]="touched()"
        (valueChange)="value.set($event?.id ?? '')"
        (touch)="touch.emit()"
      />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    fieldset {
      margin: 0;
      padding: 0;
      border: 0;
    }
    legend {
      padding: 0;
    }
    ion-radio-group {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    ion-radio {
      flex: 1 1 var(--basis, auto);
      max-width: 100%;
      padding: 0 14px;
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      background: var(--app-paper);
    }
    /* Only a group with an error has a description. */
    [aria-describedby] ion-radio {
      border-color: var(--ion-color-danger);
      box-shadow: 0 0 0 1px var(--ion-color-danger);
    }
    .radio-checked {
      border-color: var(--ion-color-primary);
      background: var(--app-success-soft);
    }
  `,
})
export class ChoiceComponent implements FormValueControl<number | string> {
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly value = model<number | string>('');
  readonly label = input('');
  readonly placeholder = input('Select');
  readonly options = input.required<readonly Option[]>();
  readonly loadable = input<Loadable<unknown>>();
  readonly asRadioButtons = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  /** The selected option. `===` finds "All", whose id is empty: `sameId()` wouldn't. */
  protected readonly selectedOption = computed(
    () => this.options().find(({ id }) => id === this.value() || sameId(id, this.value())) ?? null,
  );

  focus() {
    this.hostElement.querySelector<HTMLElement>('ion-radio, button')?.focus();
    this.hostElement.scrollIntoView({ block: 'nearest' });
  }
}
