import { BIN_REPORT } from './dustbins';
import type { DustbinLocation } from './dustbins.records';

it.each<[string, Partial<DustbinLocation>, boolean]>([
  ['is shown when the removal flag is 0', { dst_bn_rmv_in: 0, dst_bn_rmv_in_status: 'No' }, false],
  ['is shown when the removal flag is 2', { dst_bn_rmv_in: 2, dst_bn_rmv_in_status: 'No' }, false],
  ['is hidden when the removal flag is 1', { dst_bn_rmv_in: 1 }, true],
  ['is hidden when the removal flag is true', { dst_bn_rmv_in: true as never }, true],
  ['is hidden when the removal flag is "Y"', { dst_bn_rmv_in: 'Y' as never }, true],
  ['is shown when the removal flag is "N"', { dst_bn_rmv_in: 'N' as never }, false],
  ['is shown when the removal flag is "2"', { dst_bn_rmv_in: '2' as never }, false],
  ['is hidden when the removal status is "Yes"', { dst_bn_rmv_in_status: 'Yes' }, true],
  ['is shown without a removal flag', {}, false],
])('the form of BIN_REPORT %s', (_, bin, isGone) => {
  const { submitLabel, fields } = BIN_REPORT.form(bin as DustbinLocation);
  expect([!submitLabel, !fields!.length]).toEqual([isGone, isGone]);
});
