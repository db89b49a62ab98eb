import { Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-icon.js';

defineCustomElement();

/** Replaces the UI kit's `IonIcon`, which would add a second rendering library to the bundle. */
@Component({
  selector: 'ion-icon', // eslint-disable-line @angular-eslint/component-selector -- an element of the UI kit
  template: '',
  host: { '[attr.name]': 'name()', '[attr.color]': 'color()', '[attr.size]': 'size()' },
})
export class IonIcon {
  readonly name = input<string | null>();
  readonly color = input<string>();
  readonly size = input<string>();
}
