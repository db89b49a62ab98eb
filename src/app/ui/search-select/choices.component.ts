import { Component, Signal, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@app/ui/icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from '@app/providers/icons';
import checkmark from '@icons/checkmark.svg';
import { Loaded } from '@app/providers/loaded';
import { EmptyStateComponent } from '../empty-state/empty-state.component';
import { LoadStateComponent } from '../load-state/load-state.component';
import { matching } from '../matching';
import { PageComponent } from '../page/page.component';
import { Modals } from '../page/modals';
import { PagedDirective } from '../paged-list/paged-list.component';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ checkmark });

interface Choice {
  id: string;
  /** numbers come as they are */
  name: string | number | null | undefined;
}

const searched = ({ name }: Choice) => [name];

/** The open list of a select. Closes with the ids that were chosen. */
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
    PagedDirective,
    TextFieldComponent,
  ],
  templateUrl: './choices.component.html',
  styleUrl: './choices.component.css',
  host: { class: 'app-choices' },
})
export class ChoicesComponent {
  private readonly modals = inject(Modals);

  readonly heading = input('');
  /** What it is chosen for. */
  readonly about = input('');
  readonly choices = input.required<Signal<readonly Choice[]>>();
  /** What they are loaded with: it tells while some are missing. */
  readonly loaded = input<Loaded<unknown>>();
  readonly chosen = input<readonly string[]>([]);
  readonly several = input(false);
  /**
   * Takes the one that is chosen, if there is one, after a "Submit"; the list closes once this says so. Without it a tap
   * on a choice closes the list.
   */
  readonly submit = input<(id: string | undefined) => Promise<boolean>>();
  /** What is searched: whoever opens the list may keep it for the next time. */
  readonly search = input(signal(''));
  /** Said when there is nothing to choose. */
  readonly empty = input('Nothing found');

  protected readonly ids = linkedSignal(() => new Set(this.chosen()));
  protected readonly shown = computed(() => matching(this.choices()(), this.search()(), searched));

  protected choose(id: string) {
    if (this.submit()) this.ids.set(new Set([id]));
    else if (!this.several()) this.close([id]);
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
