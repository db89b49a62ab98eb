import { WritableSignal, linkedSignal } from '@angular/core';
import type { Loaded } from '@app/providers/loaded';

/**
 * The row that a window or a screen was opened with, as the list has it since that was loaded again, or with what was
 * saved until then.
 */
export const listedRow = <Row>(
  list: () => Loaded<NonNullable<Row>[]>,
  isIt: (row: NonNullable<Row>) => boolean,
  opened: () => Row,
): WritableSignal<Row> => linkedSignal(() => list().value().find(isIt) ?? opened());
