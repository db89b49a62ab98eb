import { BIN_REPORT } from './dustbins';
import type { DustbinLocation } from './dustbins.records';

it.each<[string, Partial<DustbinLocation>, boolean]>([
  ['flag 0 means no', { dst_bn_rmv_in: 0, dst_bn_rmv_in_status: 'No' }, false],
  ['flag 2 means no', { dst_bn_rmv_in: 2, dst_bn_rmv_in_status: 'No' }, false],
  ['flag 1 means yes', { dst_bn_rmv_in: 1 }, true],
  ['flag true means yes', { dst_bn_rmv_in: true as never }, true],
  ['flag "Y" means yes', { dst_bn_rmv_in: 'Y' as never }, true],
  ['flag "N" means no', { dst_bn_rmv_in: 'N' as never }, false],
  ['flag "2" means no', { dst_bn_rmv_in: '2' as never }, false],
  ['status "Yes" means yes', { dst_bn_rmv_in_status: 'Yes' }, true],
  ['no values mean no', {}, false],
])('BIN_REPORT hides its form when the bin was removed: %s', (_, bin, isGone) => {
  const { submitLabel, fields } = BIN_REPORT.form(bin as DustbinLocation);
  expect([!submitLabel, !fields!.length]).toEqual([isGone, isGone]);
});
