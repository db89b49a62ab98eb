import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Route, Router, UrlSegment } from '@angular/router';
import { environment } from '@environment';

/** Keys of dashboard cards, each with the address of its screen in this app. */
const SCREENS = [
  ['vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['unassessed_prprty', '/planning/unassessed'],
  ['underassessed_prprty', '/planning/underassessed'],
];

const bare = (address: string) => address.replace(/^\/|\/$/g, '');

/**
 * Returns this app's address of a screen. `theirs`: the address that the server uses for it; `key`: the key
 * of its dashboard card.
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

/** The server's links may use other addresses than this app. This route redirects them to the right screen. */
export const addressAliases: Route = {
  path: '',
  canMatch: [isKnown],
  children: [{ path: '**', redirectTo: toOwn }],
};
