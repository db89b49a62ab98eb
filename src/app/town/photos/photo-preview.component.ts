import {
  Component,
  ElementRef,
  EnvironmentInjector,
  afterNextRender,
  computed,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { formatDate } from '@app/providers/days';
import { addIcons } from '@app/providers/icons';
import close from '@icons/close.svg';
import refresh from '@icons/refresh.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { Modals } from '@app/ui/page/modals';
import { isDocument } from './files';
import { Photo } from './photo';
import { Photos } from './photos';

addIcons({ close, refresh });

const formatTimeTaken = (taken?: Date | string) => formatDate(taken, 'work');

/** One photo of a form, with its upload progress and its buttons. */
@Component({
  selector: 'app-photo-preview',
  imports: [UI_COMPONENTS],
  templateUrl: './photo-preview.component.html',
  styleUrl: './photo-preview.component.css',
  // `app-opened` ignores the second tap of a double tap, which would remove the next photo, too.
  host: { class: 'app-opened' },
})
export class PhotoPreviewComponent {
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(EnvironmentInjector);
  private readonly modals = inject(Modals);

  private readonly button = viewChild.required<ElementRef<HTMLElement>>('button');

  readonly photos = input.required<Photos>();
  readonly photo = input.required<Photo>();
  /** Whether the caption contains the photo's date. */
  readonly showsTime = input(false);
  /** Whether a heading already shows the photo's name. The caption then leaves it out. */
  readonly hasHeading = input(false);

  protected readonly isDocument = computed(() => isDocument(this.photo().data().image));
  protected readonly name = computed(() => {
    const { slot, name } = this.photo().data();
    if (this.isDocument()) return name;
    const inSameSlot = this.photos()
      .all()
      .filter((it) => it.data().slot === slot);
    const shown = this.photos().labelOf(this.photo().data());
    if (shown && inSameSlot.length === 1) return shown;
    return `${shown || 'photo'} ${inSameSlot.indexOf(this.photo()) + 1}`;
  });
  protected readonly caption = computed(() => {
    const data = this.photo().data();
    return [
      !this.hasHeading() && this.photos().labelOf(data),
      this.showsTime() && formatTimeTaken(data.taken),
    ]
      .filter(Boolean)
      .join(', ');
  });

  focus() {
    if (!document.activeElement?.matches('input, textarea')) this.button().nativeElement.focus();
  }

  /** Removes the photo, and moves the focus to what takes its place. */
  protected remove() {
    const tiles = this.hostElement.parentElement!.children;
    const i = [...tiles].indexOf(this.hostElement);
    this.photos().remove(this.photo());
    const next = () => (tiles[i]?.matches('button') ? tiles[i] : tiles[i]?.querySelector('button'));
    afterNextRender({ read: () => (next() as HTMLElement | null)?.focus() }, { injector: this.injector });
  }

  protected enlarge() {
    const all = this.photos()
      .all()
      .filter((it) => !isDocument(it.data().image));
    return this.modals.open(ImagePreviewComponent, {
      photos: all.map((it) => {
        const { image: url, taken } = it.data();
        return {
          url,
          caption: [this.photos().labelOf(it.data()), formatTimeTaken(taken)].filter(Boolean).join(', '),
        };
      }),
      startIndex: all.indexOf(this.photo()),
    });
  }
}
