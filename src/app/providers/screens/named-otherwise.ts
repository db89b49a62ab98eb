import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Route, Router, UrlSegment } from '@angular/router';
import { environment } from '@environment';

/** Dashboard cards whose screen has another address at the server: the card's key, and the address in this app. */
const SCREENS = [
  ['vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['unassessed_prprty', '/planning/unassessed'],
  ['underassessed_prprty', '/planning/underassessed'],
];

const bare = (address: string) => address.replace(/^\/|\/$/g, '');

/**
 * Returns this app's address of a screen that the server knows by another one; `undefined` if there is none. It comes
 * from the build's settings, or is found by the card's `key` or the last part of the address.
 */
export function ownAddress(theirs: string, key?: unknown): string | undefined {
  const [, configured] =
    Object.entries(environment.screens).find(([address]) => bare(address) === bare(theirs)) ?? [];
  const lastPart = `/${bare(theirs).split('/').at(-1)}`;
  const screen =
    SCREENS.find(([known]) => known === key) ?? SCREENS.find(([, own]) => own.endsWith(lastPart));
  return configured ?? screen?.[1];
}

const ownOf = (segments: UrlSegment[]) =>
  ownAddress(segments.join('/'), inject(Router).currentNavigation()?.extras.info);
const isKnown: CanMatchFn = (_, segments) => !!ownOf(segments);
const toOwn: RedirectFunction = ({ url }) => ownOf(url)!;

/** Redirects addresses that no screen has, if `ownAddress()` knows the right one. */
export const namedOtherwise: Route = {
  path: '',
  canMatch: [isKnown],
  children: [{ path: '**', redirectTo: toOwn }],
};
