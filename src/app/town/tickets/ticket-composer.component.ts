import { Component, computed, inject, input, linkedSignal, model, output, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SharedRecord } from '@app/providers/records/shared-record';
import { simplifyTexts } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { LocationService } from '@app/providers/position/location.service';
import { Point } from '@app/providers/position/point';
import { PhotoPreviewsComponent } from '@app/town/photos/photo-previews.component';
import { PhotoSourcesComponent } from '@app/town/photos/photo-sources.component';
import { toUploadedFile } from '@app/town/photos/photo';
import { PhotoSource, Photos } from '@app/town/photos/photos';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { historyListOf } from './history';
import type { TicketState } from './tickets.records';
import { TicketWithHistory, isClosed, sharedValuesOf } from './shared-ticket';

addIcons({ locationOutline });

type SheetKind = 'comment' | 'reopen';

const ALREADY_OPEN_MESSAGE = 'This ticket is already open again. Nothing was sent this time.';

/** The form for a comment on a ticket, which can also re-open the ticket. See docs/sending.md. */
@Component({
  selector: 'app-ticket-composer',
  imports: [UI_COMPONENTS, PhotoPreviewsComponent, PhotoSourcesComponent],
  templateUrl: './ticket-composer.component.html',
  styleUrl: './ticket-composer.component.css',
})
export class TicketComposerComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly locationService = inject(LocationService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);

  readonly tckt_id = input.required<number>();
  /** Lets `Records` check whether the ticket is still closed before it is re-opened. */
  readonly sharedTicket = input<SharedRecord<TicketWithHistory>>();
  /** Whether the input bar for comments is shown. */
  readonly showsBar = input(false);
  /** Whether documents can be attached. */
  readonly acceptsDocuments = input(false);
  /** Which form the bottom sheet shows. Undefined while the sheet is closed. */
  readonly sheet = model<SheetKind>();
  /** Emits after each attempt to save. Reload the ticket then. */
  readonly changed = output<Pick<TicketState, 'clse_in' | 'tckt_sts_nm'>>();

  private readonly historyList = computed(() => historyListOf(this.tckt_id(), this.session.user()?.fst_nm));
  protected readonly text = signal('');
  protected readonly photos = new Photos({
    isOptional: () => true,
    toastTexts: () => ({ uploadFailed: { failed: 'This file could not be uploaded.', messageMs: 4000 } }),
  });
  protected readonly attachedPoint = signal<Point | undefined>(undefined);
  readonly draftForm = new DraftForm(
    () => `comment on ticket ${this.tckt_id()}`,
    { text: this.text, photos: this.photos, place: this.attachedPoint },
    {
      draftOwner: 'user',
      arrivalCheck: (checks) => {
        const commentCheck = checks.forNewRecord(this.historyList);
        return {
          ...commentCheck,
          run: (sent) =>
            ('said' in (sent.changedValues ?? {})
              ? checks.forChange(this.ticketToReopen())
              : commentCheck
            ).run(sent),
        };
      },
    },
  );
  /** `said` is the comment. Phones store requests with this key, so it must keep its name. */
  private readonly ticketToReopen = computed((): SharedRecord<TicketWithHistory & { said?: unknown }> => {
    const { reread, ...sharedTicket } = this.sharedTicket()!;
    return {
      ...sharedTicket,
      reread: async (reader, sent) => {
        const latestTicket = await reread(reader);
        const { idOf, isSimilar } = this.historyList();
        const hasComment = latestTicket?.history?.some(
          (it) =>
            sent &&
            !sent.existingIds?.includes(idOf(it)) &&
            isSimilar!(simplifyTexts(it), simplifyTexts(sent)),
        );
        return latestTicket && { ...latestTicket, said: hasComment ? sent?.changedValues?.['said'] : '' };
      },
      whyReadOnly: ({ ticket }) => (isClosed(ticket) ? undefined : ALREADY_OPEN_MESSAGE),
      values: ({ said = '', ...ticket }) => ({ ...sharedValuesOf(ticket), said }),
    };
  });
  private pendingLocation?: Promise<Point | undefined>;
  private readonly photoCount = computed(() => this.photos.all().length);
  protected readonly attachmentCount = computed(() => this.photoCount() + (this.attachedPoint() ? 1 : 0));

  /** Keeps the content of the bottom sheet visible while it closes. */
  protected readonly renderedSheet = linkedSignal<SheetKind | undefined, SheetKind | undefined>({
    source: this.sheet,
    computation: (sheet, previous) => sheet ?? previous?.value,
  });
  /** Whether the sheet shows the map. */
  protected readonly showsMap = linkedSignal({ source: this.sheet, computation: () => false });
  protected readonly hidesPhotoSources = linkedSignal<number, boolean>({
    source: this.photoCount,
    computation: (count, previous) => !!previous?.value && (count > previous.source || count >= 3),
  });

  protected onPhotoAdded(source: PhotoSource) {
    if (source === 'camera') this.hidesPhotoSources.set(true);
  }

  protected async attachLocation() {
    this.showsMap.set(true);
    this.pendingLocation = this.locationService.getLocationCoordinates();
    const point = await this.pendingLocation;
    this.pendingLocation = undefined;
    if (point) this.attachedPoint.set(point);
    else this.showsMap.set(false);
  }

  protected async send(r_in: 0 | 1) {
    const cmnt_tx = this.text();
    if (!cmnt_tx.trim()) return this.messages.toast('Please add comment.', 2000, { hasDismissButton: true });
    const photos = await this.photos.prepareToSend();
    if (!photos) return this.sheet.update((sheet) => sheet ?? 'comment');
    // Wait for the location. Otherwise it would be sent with the next comment.
    if (
      this.pendingLocation &&
      !(await this.overlay.waitBeforeSending(async () => this.pendingLocation, this.draftForm))
    )
      return;
    const tckt_id = this.tckt_id();
    const { lat = null, lng = null } = this.attachedPoint() ?? {};
    const comment = { atchmnts: photos.map(toUploadedFile), cmnt_tx, tckt_id, lat, lng, ctzn_in: 0, r_in };
    const common = {
      sender: this.draftForm,
      request: () => [route`support/grievances/tickets/${tckt_id}/comment`, comment] as const,
      done: 'Comment saved successfully.',
      hasDismissButton: true,
      failed: 'Session got expired/ Internet connection lost, please check.',
      messageMs: 2000,
    };
    const saved = r_in
      ? await this.records.change({
          ...common,
          record: this.ticketToReopen(),
          newValues: { closed: false, said: cmnt_tx },
          action: { heading: 'Reopen it anyway?', confirmLabel: 'Reopen' },
        })
      : await this.records.add({ ...common, parent: 'none' });
    const { whyUnsavable } = this.draftForm.requestTracker;
    if (saved) this.draftForm.reset();
    // Also close the sheet if a colleague has re-opened the ticket.
    if (saved || whyUnsavable()) this.sheet.set(undefined);
    whyUnsavable.set(undefined);
    this.changed.emit(saved && r_in ? { clse_in: 0, tckt_sts_nm: 'Re-opened' } : {});
  }
}
