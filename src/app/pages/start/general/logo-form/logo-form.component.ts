import { Component, input, output, signal } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Values } from '@app/ui/fields/fields';

/** The app's logo above a short form. Emits `submitted` when the user submits it. */
@Component({
  selector: 'app-logo-form',
  imports: [UI_COMPONENTS],
  template: `
    <img src="assets/img/appicon.svg" alt="App logo" />
    <form class="app-form" novalidate (submit)="$event.preventDefault(); submit(asked.complete())">
      <app-fields #asked [fields]="fields()" [(values)]="values" />
      <ion-button type="submit" expand="block">{{ submitLabel() }}</ion-button>
    </form>
  `,
  styles: `
    img {
      display: block;
      width: 120px;
      margin: 32px auto;
    }
    form {
      padding: 0 16px;
    }
  `,
})
export class LogoFormComponent {
  readonly fields = input.required<readonly Field[]>();
  readonly submitLabel = input.required<string>();
  readonly submitted = output<Values>();

  protected readonly values = signal<Values>({});

  protected submit(values: Values | undefined) {
    if (!values) return;
    this.values.set({});
    this.submitted.emit(values);
  }
}
