import {
  Component,
  EnvironmentInjector,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChildren,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import cameraOutline from '@icons/camera-outline.svg';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Photo } from './photo';
import { PhotoPreviewComponent } from './photo-preview.component';
import { PhotoSourcesComponent } from './photo-sources.component';
import { PhotoSource, Photos } from './photos';

addIcons({ cameraOutline });

/** Shows a form's photos, and a button to add one. */
@Component({
  selector: 'app-photo-field',
  imports: [UI_COMPONENTS, PhotoPreviewComponent, PhotoSourcesComponent],
  template: `
    @for (tile of tiles(); track tile.photo ?? tile.slot) {
      @if (tile.photo) {
        <app-photo-preview
          [photos]="photos()"
          [photo]="tile.photo"
          [showsTime]="showsTime()"
          [hasHeading]="!!buttonTexts()"
        />
        @if (buttonTexts()?.change; as change) {
          <button type="button" (click)="add(tile.slot, tile.photo)">
            <ion-icon name="camera-outline" aria-hidden="true" />
            {{ change }}
          </button>
        }
      } @else if (!photos().isFull() || !photos().hidesButtonWhenFull()) {
        <button type="button" [attr.aria-disabled]="photos().isFull() || null" (click)="add(tile.slot)">
          @if (photos().isPhotoExpected() && photos().pendingSlots().includes(tile.slot)) {
            <ion-spinner aria-hidden="true" />
          } @else {
            <ion-icon name="camera-outline" aria-hidden="true" />
          }
          <span [class.needed]="requiredSlots().includes(tile.slot)">{{
            buttonTexts()?.take ?? (tile.slot || 'Add photo')
          }}</span>
          @if (hint(); as text) {
            <small aria-hidden="true">{{ text }}</small>
          }
        </button>
      }
    }
    @for (text of missingPhotoTexts(); track text) {
      <p class="app-error" role="alert">{{ text }}</p>
    }
    <app-sheet
      heading="Add photo"
      [open]="slotToFill() !== undefined"
      (openChange)="slotToFill.set(undefined)"
    >
      <app-photo-sources
        [photos]="photos()"
        [slot]="slotToFill()"
        [galleryLabel]="galleryLabel()"
        (added)="focusNewPhoto(slotToFill()); slotToFill.set(undefined)"
      />
    </app-sheet>
  `,
  styleUrl: './photo-grid.css',
  styles: `
    :host {
      padding: 8px 16px;
    }
    button {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 4px;
      aspect-ratio: var(--app-photo-ratio, 1);
      padding: 4px;
      border: 2px dashed var(--ion-color-medium);
      border-radius: var(--app-radius);
      font-size: min(0.9375rem, 1rem / var(--app-zoom));
      font-weight: 600;
      color: var(--ion-color-primary);
      background: var(--app-paper);
      text-align: center;
    }
    [aria-disabled] {
      border-color: var(--app-line);
      color: var(--app-ink-soft);
    }
    ion-icon {
      font-size: 32px;
    }
    ion-spinner {
      width: 32px;
      height: 32px;
    }
    small {
      font-size: inherit;
      font-weight: 400;
    }
    .needed::after {
      content: ' *';
      content: ' *' / '';
      color: var(--ion-color-danger);
    }
    app-sheet {
      display: contents;
    }
    p {
      grid-column: 1 / -1;
      margin: 0;
    }
  `,
  host: { '[class.twos]': '[2, 4].includes(slots().length)' },
})
export class PhotoFieldComponent {
  private readonly injector = inject(EnvironmentInjector);
  private readonly previews = viewChildren(PhotoPreviewComponent);

  readonly photos = input.required<Photos>();
  /** Names of the photos that the form asks for, such as "Before" and "After". */
  readonly slots = input<readonly string[]>([]);
  readonly requiredSlots = input<readonly string[]>([]);
  /** Button texts for a form with a single photo. If `change` is empty, there is no button to replace the photo. */
  readonly buttonTexts = input<{ take: string; change: string }>();
  /** Hint below the name of a missing photo. */
  readonly hint = input<string>();
  /** Where new photos come from. With `sheet` or `menu`, the user chooses. */
  readonly source = input<PhotoSource | 'sheet'>('camera');
  /** With `source="sheet"`: text of the button that opens the gallery. */
  readonly galleryLabel = input('Attachments');
  /** Whether each photo shows when it was taken. */
  readonly showsTime = input(false, { transform: booleanAttribute });
  /** Error messages about missing photos. */
  readonly missingPhotoTexts = input<readonly string[]>([]);

  /** A tile without a photo is a button that adds one. */
  protected readonly tiles = computed((): { slot: string; photo?: Photo }[] => {
    const all = this.photos().all();
    if (!this.slots().length) return [...all.map((photo) => ({ slot: '', photo })), { slot: '' }];
    return this.slots().flatMap((slot) => {
      const photos = all.filter((photo) => photo.data().slot === slot).map((photo) => ({ slot, photo }));
      return photos.length ? photos : [{ slot }];
    });
  });
  /** The name of the photo to add, such as "Before", while the user chooses between camera and gallery. */
  protected readonly slotToFill = signal<string | undefined>(undefined);

  protected add(slot: string, old?: Photo) {
    const source = this.source();
    if (source === 'sheet') this.slotToFill.set(slot);
    else
      this.photos()
        .addPhoto(source, slot, old)
        .then((isAdded) => isAdded && this.focusNewPhoto(slot));
  }

  /** Moves the focus to the new photo: the button that was tapped may be gone. */
  protected focusNewPhoto(slot = '') {
    const photo = this.photos()
      .all()
      .findLast((it) => it.data().slot === slot);
    const shown = () => this.previews().find((it) => it.photo() === photo);
    afterNextRender({ read: () => shown()?.focus() }, { injector: this.injector });
  }
}
