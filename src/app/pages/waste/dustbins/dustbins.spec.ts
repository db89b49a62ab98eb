import { BIN_REPORT } from './dustbins';
import type { DustbinLocation } from './dustbins.records';

it.each<[Partial<DustbinLocation>, boolean]>([
  [{ dst_bn_rmv_in: 0, dst_bn_rmv_in_status: 'No' }, false],
  [{ dst_bn_rmv_in: 2, dst_bn_rmv_in_status: 'No' }, false],
  [{ dst_bn_rmv_in: 1 }, true],
  [{ dst_bn_rmv_in: true as never }, true],
  [{ dst_bn_rmv_in: 'Y' as never }, true],
  [{ dst_bn_rmv_in: 'N' as never }, false],
  [{ dst_bn_rmv_in: '2' as never }, false],
  [{ dst_bn_rmv_in_status: 'Yes' }, true],
  [{}, false],
])('a bin with %o is gone: %s', (bin, isGone) => {
  const { submitLabel, fields } = BIN_REPORT.form(bin as DustbinLocation);
  expect([!submitLabel, !fields!.length]).toEqual([isGone, isGone]);
});
