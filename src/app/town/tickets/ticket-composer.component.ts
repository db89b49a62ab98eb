import { Component, computed, inject, input, linkedSignal, model, output, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { plain } from '@app/providers/same';
import { Session } from '@app/providers/api-service/session';
import { LocationService } from '@app/providers/position/location.service';
import { Point } from '@app/providers/position/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { PhotoSourcesComponent } from '@app/town/photos/photo-sources.component';
import { uploaded } from '@app/town/photos/photo';
import { PhotoSource, Photos } from '@app/town/photos/photos';
import { BLOCKS } from '@app/ui/blocks';
import { inHistory } from './history';
import type { TicketState } from './tickets.records';
import { TicketNow, isClosed, stateOf } from './shared-ticket';

addIcons({ locationOutline });

type SheetKind = 'comment' | 'reopen';

const ALREADY_OPEN = 'This ticket is already open again. Nothing was sent this time.';

/** The form for a comment on a ticket, which can also re-open the ticket. See docs/sending.md. */
@Component({
  selector: 'app-ticket-composer',
  imports: [BLOCKS, PhotoPreviewsComponent, PhotoSourcesComponent],
  templateUrl: './ticket-composer.component.html',
  styleUrl: './ticket-composer.component.css',
})
export class TicketComposerComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly location = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly tckt_id = input.required<number>();
  /** Lets `Records` check whether the ticket is still closed before it is re-opened. */
  readonly shared = input<SharedRecord<TicketNow>>();
  /** Whether the input bar for comments is shown. */
  readonly bar = input(false);
  /** Whether documents can be attached. */
  readonly files = input(false);
  /** Which form the bottom sheet shows. Undefined while the sheet is closed. */
  readonly sheet = model<SheetKind>();
  /** Emits after each attempt to save. Reload the ticket then. */
  readonly changed = output<Pick<TicketState, 'clse_in' | 'tckt_sts_nm'>>();

  private readonly listed = computed(() => inHistory(this.tckt_id(), this.session.user()?.fst_nm));
  protected readonly text = signal('');
  protected readonly photos = new Photos({
    optional: () => true,
    texts: () => ({ lost: { failed: 'This file could not be uploaded.', ms: 4000 } }),
  });
  protected readonly place = signal<Point | undefined>(undefined);
  readonly draftForm = new DraftForm(
    () => `comment on ticket ${this.tckt_id()}`,
    { text: this.text, photos: this.photos, place: this.place },
    {
      whose: 'user',
      arrivalCheck: (checks) => {
        const added = checks.forNew(this.listed);
        return {
          ...added,
          run: (sent) =>
            ('said' in (sent.changedValues ?? {}) ? checks.forChange(this.reopening()) : added).run(sent),
        };
      },
    },
  );
  private readonly reopening = computed((): SharedRecord<TicketNow & { said?: unknown }> => {
    const { read, ...others } = this.shared()!;
    return {
      ...others,
      read: async (reader, sent) => {
        const now = await read(reader);
        const { idOf, isSimilar } = this.listed();
        const hasComment = now?.history?.some(
          (it) => sent && !sent.existingIds?.includes(idOf(it)) && isSimilar!(plain(it), plain(sent)),
        );
        return now && { ...now, said: hasComment ? sent?.changedValues?.['said'] : '' };
      },
      whyReadOnly: ({ ticket }) => (isClosed(ticket) ? undefined : ALREADY_OPEN),
      values: ({ said = '', ...now }) => ({ ...stateOf(now), said }),
    };
  });
  private locating?: Promise<Point | undefined>;
  private readonly photoCount = computed(() => this.photos.all().length);
  protected readonly attached = computed(() => this.photoCount() + (this.place() ? 1 : 0));

  /** Keeps the content of the bottom sheet visible while it closes. */
  protected readonly kind = linkedSignal<SheetKind | undefined, SheetKind | undefined>({
    source: this.sheet,
    computation: (now, before) => now ?? before?.value,
  });
  /** Whether the sheet shows the map. */
  protected readonly mapped = linkedSignal({ source: this.sheet, computation: () => false });
  protected readonly chosen = linkedSignal<number, boolean>({
    source: this.photoCount,
    computation: (count, before) => !!before?.value && (count > before.source || count >= 3),
  });

  protected added(source: PhotoSource) {
    if (source === 'camera') this.chosen.set(true);
  }

  protected async locate() {
    this.mapped.set(true);
    this.locating = this.location.getLocationCoordinates();
    const place = await this.locating;
    this.locating = undefined;
    if (place) this.place.set(place);
    else this.mapped.set(false);
  }

  protected async send(r_in: 0 | 1) {
    const cmnt_tx = this.text();
    if (!cmnt_tx.trim()) return this.messages.toast('Please add comment.', 2000, { dismiss: true });
    const photos = await this.photos.readyToSend();
    if (!photos) return this.sheet.update((open) => open ?? 'comment');
    // Wait for the location. Otherwise it would be sent with the next comment.
    if (this.locating && !(await this.overlay.beforeSending(async () => this.locating, this.draftForm)))
      return;
    const tckt_id = this.tckt_id();
    const { lat = null, lng = null } = this.place() ?? {};
    const comment = { atchmnts: photos.map(uploaded), cmnt_tx, tckt_id, lat, lng, ctzn_in: 0, r_in };
    const common = {
      sender: this.draftForm,
      request: () => [route`support/grievances/tickets/${tckt_id}/comment`, comment] as const,
      done: 'Comment saved successfully.',
      dismiss: true,
      failed: 'Session got expired/ Internet connection lost, please check.',
      ms: 2000,
    };
    const saved = r_in
      ? await this.records.change({
          ...common,
          record: this.reopening(),
          newValues: { closed: false, said: cmnt_tx },
          action: { header: 'Reopen it anyway?', confirmLabel: 'Reopen' },
        })
      : await this.records.add({ ...common, parent: 'none' });
    const { whyNot } = this.draftForm.unconfirmed;
    if (saved) this.draftForm.reset();
    // Also close the sheet if a colleague has re-opened the ticket.
    if (saved || whyNot()) this.sheet.set(undefined);
    whyNot.set(undefined);
    this.changed.emit(saved && r_in ? { clse_in: 0, tckt_sts_nm: 'Re-opened' } : {});
  }
}
