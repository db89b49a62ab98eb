import { Component, Signal, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@app/ui/icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from '@app/providers/icons';
import checkmark from '@icons/checkmark.svg';
import { Loadable } from '@app/providers/loadable';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadStateComponent } from '../load-state/load-state.component';
import { matching } from '../matching';
import { PageComponent } from '../page/page.component';
import { Modals } from '../page/modals';
import { VirtualForDirective } from '../virtual-list/virtual-list.component';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ checkmark });

interface Choice {
  id: string;
  name: string | number | null | undefined;
}

const searchedTexts = ({ name }: Choice) => [name];

/** A modal with a searchable list of options. Returns the ids of the chosen ones. */
@Component({
  selector: 'app-choices',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonFooter,
    IonIcon,
    IonToolbar,
    LoadStateComponent,
    PageComponent,
    VirtualForDirective,
    TextFieldComponent,
  ],
  templateUrl: './choices.component.html',
  styleUrl: './choices.component.css',
  host: { class: 'app-choices' },
})
export class ChoicesComponent {
  private readonly modals = inject(Modals);

  readonly heading = input('');
  readonly about = input('');
  readonly choices = input.required<Signal<readonly Choice[]>>();
  readonly loadable = input<Loadable<unknown>>();
  readonly selectedIds = input<readonly string[]>([]);
  readonly allowsSeveral = input(false);
  /** Called by a "Submit" button with the chosen id. The modal closes if this resolves to true. */
  readonly submit = input<(id: string | undefined) => Promise<boolean>>();
  /** The search text. Pass your own signal to keep the text for the next time. */
  readonly search = input(signal(''));
  /** Shown if there are no choices at all. */
  readonly empty = input('Nothing found');

  protected readonly ids = linkedSignal(() => new Set(this.selectedIds()));
  protected readonly shown = computed(() => matching(this.choices()(), this.search()(), searchedTexts));

  protected choose(id: string) {
    if (this.submit()) this.ids.set(new Set([id]));
    else if (!this.allowsSeveral()) this.close([id]);
    else
      this.ids.update((ids) =>
        ids.has(id) ? new Set([...ids].filter((it) => it !== id)) : new Set([...ids, id]),
      );
  }

  protected async send() {
    if (await this.submit()!([...this.ids()].at(0))) await this.close(this.ids());
  }

  protected close(ids: Iterable<string>) {
    return this.modals.close([...ids]);
  }
}
