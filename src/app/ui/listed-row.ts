import { WritableSignal, linkedSignal } from '@angular/core';
import type { Loaded } from '@app/providers/loaded';

/** The latest version of the row that a screen was opened with: the one in the `list`, or else the `opened` one. */
export const listedRow = <Row>(
  list: () => Loaded<NonNullable<Row>[]>,
  isIt: (row: NonNullable<Row>) => boolean,
  opened: () => Row,
): WritableSignal<Row> => linkedSignal(() => list().value().find(isIt) ?? opened());
