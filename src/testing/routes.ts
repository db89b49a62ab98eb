import type { Type } from '@angular/core';
import type { Route, Routes } from '@angular/router';

type RouteWithAddress = [address: string, route: Route];

/** Returns all routes and their child routes, each with its full address. */
export async function listRoutes(routes: Routes, parentAddress = ''): Promise<RouteWithAddress[]> {
  const nested = routes.map(async (route): Promise<RouteWithAddress[]> => {
    const address = route.path ? `${parentAddress}/${route.path}` : parentAddress;
    const childRoutes = route.children ?? ((await route.loadChildren?.()) as Routes | undefined) ?? [];
    return [[address, route], ...(await listRoutes(childRoutes, address))];
  });
  return (await Promise.all(nested)).flat();
}

export function loadScreens(routes: RouteWithAddress[]): Promise<[address: string, screen: Type<object>][]> {
  const screenRoutes = routes.filter(([, it]) => it.loadComponent ?? (it.component && !it.children));
  return Promise.all(
    screenRoutes.map(async ([address, { component, loadComponent }]) => {
      const screen = component ?? (await loadComponent!());
      return [address, ('default' in screen ? screen.default : screen) as Type<object>];
    }),
  );
}
