import { Values } from '@app/ui/fields/fields';
import { ServiceCharge } from './service-requests.records';

/** The server's keys for prices, by the name of the service. */
const PRICE_KEYS: Record<string, string> = {
  'C AND D COLLECTION': 'C_AND_D',
  'BULK GARBAGE COLLECTION': 'BULK_GARB',
  'SEPTIC TANK CLEANING': 'SEPTIC',
};

export const priceKeyOf = (service = '') => PRICE_KEYS[service.toUpperCase()] ?? '';

/** Bulk garbage is paid by weight, everything else by trip. */
export const isPaidByWeight = (service?: string) => priceKeyOf(service) === 'BULK_GARB';

/** Returns the price of an order in rupees; undefined if it isn't known yet. */
export function priceOf(
  service: string | undefined,
  charge: ServiceCharge | null | undefined,
  { trps, grbge_wgt }: Values,
): number | undefined {
  const trips = isPaidByWeight(service) ? 1 : Number(trps);
  const price = isPaidByWeight(service)
    ? charge?.amntLst?.find(({ lbl }) => lbl === grbge_wgt)?.value
    : charge?.trpsAmnt;
  // Rounds to whole paise: in JavaScript, 3 * 99.9 is 299.70000000000005.
  const amount = Math.round(trips * Number(price) * 100) / 100;
  return Number.isInteger(trips) && amount > 0 ? amount : undefined;
}
