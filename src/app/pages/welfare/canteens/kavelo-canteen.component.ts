import { Component, computed, inject, linkedSignal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { isLegacyFlagSet } from '@app/providers/legacy-values';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice } from '@app/providers/screens/screens';
import { RecordForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { CanteenCounts, CanteenLocation } from './canteens.records';
import {
  createForwardForm,
  isInPhotoStage,
  canForward,
  createRereadableForm,
  createSiteListRequest,
  storedPhotosOf,
  acceptsPhotos,
  createUpdateForm,
} from './site-forms';

/** Lists the sites of canteens, with forms for photos and for the next stage. */
@Component({
  selector: 'app-kavelo-canteen',
  imports: [UI_COMPONENTS],
  template: `
    <app-page menu heading="Kavelo Canteens" (entered)="load()">
      @if (showsCounts()) {
        <app-load-note [loadable]="counts" />
        <app-figure-cards [figures]="figures()" [isLoading]="counts.isLoading()" />
      }
      <app-load-state [loadable]="sites" empty="No canteens here">
        @if (notice(); as text) {
          <p role="note">{{ text }}</p>
        }
        @if (sites.value().length === 1) {
          <h2 class="app-heading">{{ sites.value()[0].lctn_nm }}</h2>
          <ng-container [appTemplate]="siteDetails" [appTemplateOf]="sites.value()[0]" />
        } @else {
          <ng-container *appVirtualFor="let site of sites.value(); track 'lctn_id'; height: 57">
            <app-fold [open]="site === sites.value()[0]">
              {{ site.lctn_nm }}
              <ng-template #part
                ><ng-container [appTemplate]="siteDetails" [appTemplateOf]="site"
              /></ng-template>
            </app-fold>
          </ng-container>
        }
      </app-load-state>
      <ng-template #siteDetails let-site>
        <app-label-rows [rows]="rowsOf(site)" />
        @if (isInPhotoStage(site)) {
          <app-photo-strip [photos]="storedPhotosOf(site)" />
        }
        <div class="ways">
          <ion-button fill="outline" (click)="screens.open('/app/tabs/kavelo-canteen/details', site)">
            show timeline
          </ion-button>
          @if (acceptsPhotos(site)) {
            <ion-button (click)="open(site, createUpdateForm)">Submit photos</ion-button>
          }
          @if (canForward(site, role())) {
            <ion-button fill="outline" (click)="open(site, createForwardForm)"
              >Forward to next stage</ion-button
            >
          }
        </div>
      </ng-template>
    </app-page>
  `,
  styles: `
    app-figure-cards {
      margin: 12px 16px;
    }
    p {
      margin: 0 16px 12px;
      padding: 12px;
      border-radius: var(--app-radius);
      background: var(--app-warning-soft);
    }
    .ways {
      display: grid;
      gap: 8px;
      padding: 12px 16px;
    }
  `,
})
export default class KaveloCanteenComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);
  /** Don't use `CurrentSecretariat` here: users of a whole town see all its canteens, even if a secretariat is chosen. */
  private readonly workplace = this.session.workplace;
  protected readonly screens = inject(Screens);

  protected readonly counts = new Loadable<CanteenCounts[]>([]);
  protected readonly sites = new Loadable<CanteenLocation[]>([]);
  /** Which sites are listed: 1 all, 2 completed, 3 pending. */
  protected readonly griddata = rememberedChoice<1 | 2 | 3>(() => 1);

  protected readonly role = this.session.role;
  protected readonly isInPhotoStage = isInPhotoStage;
  protected readonly storedPhotosOf = storedPhotosOf;
  protected readonly acceptsPhotos = acceptsPhotos;
  protected readonly canForward = canForward;
  protected readonly createUpdateForm = createUpdateForm;
  protected readonly createForwardForm = createForwardForm;
  protected readonly figures = computed((): Figure[] => {
    const counts = this.counts.value().at(0);
    return [
      this.createCountFigure(1, 'ALL', counts && (counts.ttl_lctn_ct ?? 0)),
      this.createCountFigure(2, 'Completed', counts && (counts.ttl_cmp_lctn_ct ?? 0)),
      this.createCountFigure(3, 'Pending', counts && (counts.ttl_pndn_lctn_ct ?? 0)),
    ];
  });
  /** Whether to show the totals, which a single site doesn't need. */
  protected readonly showsCounts = linkedSignal<boolean | undefined, boolean>({
    source: () => (this.sites.isKnown() ? this.griddata() > 1 || this.sites.value().length > 1 : undefined),
    computation: (has, before) => has ?? !!before?.value,
  });
  protected readonly notice = computed(() => {
    const first = this.sites.value().at(0);
    return isLegacyFlagSet(first?.shw_msg_in) ? first?.msg_txt : undefined;
  });

  protected load() {
    const { svm_id, ulb_id } = this.workplace() ?? {};
    const post = { wrk_ctgr_id: 1, svm_id, ulb_id };
    this.api.load(this.counts, 'kavelocanteen/location/status/counts', { post, messageMs: 4000 });
    return this.loadSites();
  }

  protected async open(site: CanteenLocation, createForm: (site: CanteenLocation) => RecordForm) {
    await this.modals.open(RecordFormComponent, {
      form: createRereadableForm(site, createForm, this.workplace()),
    });
    // New photos don't change the counts, so only reload the list.
    await (createForm === createUpdateForm ? this.loadSites() : this.load());
  }

  protected rowsOf = ({ lctn_cd, svm_nm, ulb_nm, sts_nm }: CanteenLocation): LabelRow[] => [
    ['Location Code', lctn_cd],
    ['Secretariat', [svm_nm, ulb_nm].filter(Boolean).join(', ')],
    ['Current Stage', sts_nm],
  ];

  private loadSites() {
    const [rte, post] = createSiteListRequest(this.workplace(), this.griddata());
    return this.api.load(this.sites, rte, { post, messageMs: 4000 });
  }

  private createCountFigure(griddata: 1 | 2 | 3, label: string, value?: number): Figure {
    const onTap = () => {
      this.griddata.set(griddata);
      this.loadSites();
    };
    return { label, value, onTap, isSelected: this.griddata() === griddata };
  }
}
