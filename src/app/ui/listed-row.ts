import { WritableSignal, linkedSignal } from '@angular/core';
import type { Loaded } from '@app/providers/loaded';

/**
 * The latest version of the row that a screen or a modal was opened with. It is read from `list`, so the screen shows
 * the new values as soon as the list is reloaded or a change is saved. If the list doesn't contain the row, the version
 * from `opened` is used.
 */
export const listedRow = <Row>(
  list: () => Loaded<NonNullable<Row>[]>,
  isIt: (row: NonNullable<Row>) => boolean,
  opened: () => Row,
): WritableSignal<Row> => linkedSignal(() => list().value().find(isIt) ?? opened());
