import { Component, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TextAreaComponent } from '../../../ui/text-area/text-area.component';
import { TextFieldComponent } from '../../../ui/text-field/text-field.component';

export interface LocalField {
  /** what is missing while it is empty */
  name: string;
  label: string;
  type?: 'text' | 'password';
  /** takes several lines */
  isLong?: boolean;
}

/** The app's logo above a few texts, all required, and one button. Each sending starts it anew. */
@Component({
  selector: 'app-local-form',
  imports: [IonButton, TextAreaComponent, TextFieldComponent],
  templateUrl: './local-form.component.html',
  styleUrl: './local-form.component.css',
})
export class LocalFormComponent {
  readonly fields = input.required<LocalField[]>();
  readonly button = input.required<string>();
  /** The texts, by the names of their fields. */
  readonly filled = output<Record<string, string>>();

  protected readonly texts = signal<Record<string, string>>({});
  protected readonly submitted = signal(false);

  protected set(name: string, text: string) {
    this.texts.update((texts) => ({ ...texts, [name]: text }));
  }

  protected submit(event: Event) {
    event.preventDefault();
    const texts = this.texts();
    const complete = this.fields().every(({ name }) => texts[name]);
    this.submitted.set(!complete);
    if (!complete) return;
    this.texts.set({});
    this.filled.emit(texts);
  }
}
