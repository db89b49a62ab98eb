import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Route, Router, UrlSegment } from '@angular/router';
import { environment } from '@environment';

/** Screens that only the server leads to, each by the key of its card. Servers know them by addresses of their own. */
const SCREENS = [
  ['vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['unassessed_prprty', '/planning/unassessed'],
  ['underassessed_prprty', '/planning/underassessed'],
];

const bare = (address: string) => address.replace(/^\/|\/$/g, '');

/** Where this app has the screen that the server names by another address, and a card perhaps by its key. */
export function ownAddress(theirs: string, key?: unknown): string | undefined {
  const [, told] = Object.entries(environment.screens).find(([it]) => bare(it) === bare(theirs)) ?? [];
  const end = `/${bare(theirs).split('/').at(-1)}`;
  const its = SCREENS.find(([known]) => known === key) ?? SCREENS.find(([, own]) => own.endsWith(end));
  return told ?? its?.[1];
}

const ownOf = (segments: UrlSegment[]) =>
  ownAddress(segments.join('/'), inject(Router).currentNavigation()?.extras.info);
const isKnown: CanMatchFn = (_, segments) => !!ownOf(segments);
const toOwn: RedirectFunction = ({ url }) => ownOf(url)!;

/** For an address that no screen has. */
export const namedOtherwise: Route = {
  path: '',
  canMatch: [isKnown],
  children: [{ path: '**', redirectTo: toOwn }],
};
