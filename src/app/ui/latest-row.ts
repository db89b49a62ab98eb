import { WritableSignal, linkedSignal } from '@angular/core';
import type { Loadable } from '@app/providers/loadable';

/** Returns the row that a screen was opened with, as the list shows it now. */
export const latestRow = <Row>(
  loadable: () => Loadable<NonNullable<Row>[]>,
  isSameRow: (row: NonNullable<Row>) => boolean,
  openedRow: () => Row,
): WritableSignal<Row> => linkedSignal(() => loadable().value().find(isSameRow) ?? openedRow());
