import { WritableSignal, linkedSignal } from '@angular/core';
import type { Loadable } from '@app/providers/loadable';

/** Returns the row that a screen was opened with, as the list shows it now. */
export const listedRow = <Row>(
  list: () => Loadable<NonNullable<Row>[]>,
  isIt: (row: NonNullable<Row>) => boolean,
  opened: () => Row,
): WritableSignal<Row> => linkedSignal(() => list().value().find(isIt) ?? opened());
