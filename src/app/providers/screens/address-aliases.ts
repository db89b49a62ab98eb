import { inject } from '@angular/core';
import { CanMatchFn, RedirectFunction, Route, Router, UrlSegment } from '@angular/router';
import { environment } from '@environment';

/** Keys of dashboard cards, each with the address of its screen in this app. */
const SCREENS_BY_CARD = [
  ['vehicle_tracking', '/app/tabs/vehicles/vehicleDetails'],
  ['unassessed_prprty', '/planning/unassessed'],
  ['underassessed_prprty', '/planning/underassessed'],
];

const trimSlashes = (address: string) => address.replace(/^\/|\/$/g, '');

/**
 * Returns this app's address of a screen. `serverAddress`: the address that the server uses for it; `cardKey`: the key
 * of its dashboard card.
 */
export function toAppAddress(serverAddress: string, cardKey?: unknown): string | undefined {
  const [, configured] =
    Object.entries(environment.screens).find(
      ([address]) => trimSlashes(address) === trimSlashes(serverAddress),
    ) ?? [];
  const lastPart = `/${trimSlashes(serverAddress).split('/').at(-1)}`;
  const screen =
    SCREENS_BY_CARD.find(([known]) => known === cardKey) ??
    SCREENS_BY_CARD.find(([, own]) => own.endsWith(lastPart));
  return configured ?? screen?.[1];
}

const appAddressOf = (segments: UrlSegment[]) =>
  toAppAddress(segments.join('/'), inject(Router).currentNavigation()?.extras.info);
const hasAppAddress: CanMatchFn = (_, segments) => !!appAddressOf(segments);
const redirectToAppAddress: RedirectFunction = ({ url }) => appAddressOf(url)!;

/** The server's links may use other addresses than this app. This route redirects them to the right screen. */
export const addressAliases: Route = {
  path: '',
  canMatch: [hasAppAddress],
  children: [{ path: '**', redirectTo: redirectToAppAddress }],
};
