import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Route, Router, UrlSegment } from '@angular/router';
import { environment } from '@environment';

/** Screens that the server knows by another address: the key of their dashboard card, and the address in this app. */
const SCREENS = [
  ['vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['unassessed_prprty', '/planning/unassessed'],
  ['underassessed_prprty', '/planning/underassessed'],
];

const bare = (address: string) => address.replace(/^\/|\/$/g, '');

/**
 * The server calls some screens by addresses that this app doesn't have. Returns the address in this app, or
 * `undefined` if none is known. The build's settings (`environment.screens`) come first. Otherwise the dashboard card's
 * `key` decides, or the last part of the address.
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

/** Redirects an address that this app doesn't have, if `ownAddress()` knows which screen is meant. */
export const namedOtherwise: Route = {
  path: '',
  canMatch: [isKnown],
  children: [{ path: '**', redirectTo: toOwn }],
};
