import { Values } from '@app/ui/fields/fields';
import { ServiceCharge } from './service-requests.records';

/** Under which keys the server keeps the prices of its services. */
const KEYS: Record<string, string> = {
  'C AND D COLLECTION': 'C_AND_D',
  'BULK GARBAGE COLLECTION': 'BULK_GARB',
  'SEPTIC TANK CLEANING': 'SEPTIC',
};

export const priceKey = (service = '') => KEYS[service.toUpperCase()] ?? '';

/** Bulk garbage is paid by weight, everything else by trip. */
export const isWeighed = (service?: string) => priceKey(service) === 'BULK_GARB';

/** What an order costs, in rupees; undefined while that can't be told. */
export function priceOf(
  service: string | undefined,
  charge: ServiceCharge | null | undefined,
  { trps, grbge_wgt }: Values,
): number | undefined {
  const trips = isWeighed(service) ? 1 : Number(trps);
  const price = isWeighed(service)
    ? charge?.amntLst?.find(({ lbl }) => lbl === grbge_wgt)?.value
    : charge?.trpsAmnt;
  // In whole paise: 3 * 99.9 is a little less than 299.7.
  const amount = Math.round(trips * Number(price) * 100) / 100;
  return Number.isInteger(trips) && amount > 0 ? amount : undefined;
}
