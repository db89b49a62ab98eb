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
import { searchRows } from '../search-rows';
import { PageComponent } from '../page/page.component';
import { Modals } from '../page/modals';
import { VirtualForDirective } from '../virtual-list/virtual-list.component';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ checkmark });

interface ListOption {
  id: string;
  name: string | number | null | undefined;
}

const searchableTextsOf = ({ name }: ListOption) => [name];

/** A modal with a searchable list of options. Returns the ids of the selected ones. */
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
  readonly subheading = input('');
  readonly options = input.required<Signal<readonly ListOption[]>>();
  readonly loadable = input<Loadable<unknown>>();
  readonly selectedIds = input<readonly string[]>([]);
  readonly allowsSeveral = input(false);
  /** Called by a "Submit" button with the selected id. The modal closes if this resolves to true. */
  readonly submit = input<(id: string | undefined) => Promise<boolean>>();
  /** The search text. Pass your own signal to keep the text for the next time. */
  readonly search = input(signal(''));
  /** Shown if there are no choices at all. */
  readonly empty = input('Nothing found');

  protected readonly checkedIds = linkedSignal(() => new Set(this.selectedIds()));
  protected readonly visibleOptions = computed(() =>
    searchRows(this.options()(), this.search()(), searchableTextsOf),
  );

  protected selectOption(id: string) {
    if (this.submit()) this.checkedIds.set(new Set([id]));
    else if (!this.allowsSeveral()) this.close([id]);
    else
      this.checkedIds.update((ids) =>
        ids.has(id) ? new Set([...ids].filter((it) => it !== id)) : new Set([...ids, id]),
      );
  }

  protected async submitSelection() {
    if (await this.submit()!([...this.checkedIds()].at(0))) await this.close(this.checkedIds());
  }

  protected close(ids: Iterable<string>) {
    return this.modals.close([...ids]);
  }
}
