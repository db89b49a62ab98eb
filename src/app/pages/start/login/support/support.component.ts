import { Component, OnInit, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import call from '@icons/call.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { DistrictSupportContact } from './support.records';

addIcons({ call });

/** A modal with the phone numbers of each district's support team. */
@Component({
  selector: 'app-support',
  imports: [UI_COMPONENTS],
  templateUrl: './support.component.html',
  styleUrl: './support.component.css',
})
export class SupportComponent implements OnInit {
  private readonly api = inject(Api);

  protected readonly noContactsText = 'No district support contacts available';
  protected readonly districts = new Loadable<DistrictSupportContact[]>([]);
  protected readonly search = signal('');
  protected readonly visibleDistricts = computed(() =>
    searchRows(this.districts.value(), this.search(), ({ dstrt_nm }) => [dstrt_nm]),
  );

  ngOnInit() {
    return this.api.load(this.districts, 'support/district/list', { quiet: true });
  }
}
