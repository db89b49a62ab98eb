import { Component, input, output, signal } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';
import { Field, Values } from '@app/ui/fields/fields';

/** The app's logo above a short form. Emits `filled` when the user submits it. */
@Component({
  selector: 'app-local-form',
  imports: [BLOCKS],
  template: `
    <img src="assets/img/appicon.svg" alt="App logo" />
    <form class="app-form" novalidate (submit)="$event.preventDefault(); send(asked.complete())">
      <app-fields #asked [fields]="fields()" [(values)]="typed" />
      <ion-button type="submit" expand="block">{{ button() }}</ion-button>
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
export class LocalFormComponent {
  readonly fields = input.required<readonly Field[]>();
  readonly button = input.required<string>();
  readonly filled = output<Values>();

  protected readonly typed = signal<Values>({});

  protected send(record: Values | undefined) {
    if (!record) return;
    this.typed.set({});
    this.filled.emit(record);
  }
}
