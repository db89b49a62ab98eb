import { Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-icon.js';

defineCustomElement();

/**
 * Stands in for the UI kit's own `@ionic/angular/ion-icon`: that brings a second library for drawing into the first
 * load, beside the one that draws all other parts.
 */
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
