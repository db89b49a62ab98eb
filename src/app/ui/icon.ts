import { Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-icon.js';

defineCustomElement();

/** An icon. The UI kit's own component brings a second library for drawing, beside the one that draws its other parts. */
@Component({
  selector: 'ion-icon', // eslint-disable-line @angular-eslint/component-selector -- an element of the kit
  template: '',
  host: { '[attr.name]': 'name()', '[attr.color]': 'color()', '[attr.size]': 'size()' },
})
export class IonIcon {
  readonly name = input<string | null>();
  readonly color = input<string>();
  readonly size = input<string>();
}
