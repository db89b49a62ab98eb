import { Signal, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TicketRow } from './tickets.records';

/** Lists the texts that a search for tickets looks through. Call this in an injection context. */
export function createTicketSearchTexts(
  tickets: () => readonly TicketRow[],
): Signal<(ticket: TicketRow) => readonly unknown[]> {
  const translations = inject(TranslateService);
  return computed(() => {
    const statuses = new Set(tickets().flatMap(({ tckt_sts_nm }) => tckt_sts_nm || []));
    const translated = new Map([...statuses].map((name) => [name, translations.instant(name)]));
    return (it) => [
      `#${it.tckt_id}`,
      it.tckt_sts_nm,
      translated.get(it.tckt_sts_nm ?? ''),
      it.tckt_sb_ctgry_nm,
      it.tckt_srce_nm,
      it.prty_nm,
      it.lng_dscn_tx,
      it.lvl1_usr,
      it.lvl2_usr,
      it.lvl3_usr,
    ];
  });
}
