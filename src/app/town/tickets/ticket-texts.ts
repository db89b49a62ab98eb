import { Signal, computed, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TicketRow } from './tickets.records';

/**
 * What tickets are searched by: their numbers with or without the sign before them, their status also as it is shown. To
 * be made where `inject` works. A search reads each ticket once, so that each language has a function of its own.
 */
export function ticketTexts(
  tickets: () => readonly TicketRow[],
): Signal<(ticket: TicketRow) => readonly unknown[]> {
  const texts = inject(TranslateService);
  return computed(() => {
    const names = new Set(tickets().flatMap(({ tckt_sts_nm }) => tckt_sts_nm || []));
    const shown = new Map([...names].map((name) => [name, texts.instant(name)]));
    return (it) => [
      `#${it.tckt_id}`,
      it.tckt_sts_nm,
      shown.get(it.tckt_sts_nm ?? ''),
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
