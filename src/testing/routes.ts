import type { Type } from '@angular/core';
import type { Route, Routes } from '@angular/router';

type Addressed = [address: string, route: Route];

/** Returns all routes and their child routes, each with its full address. */
export async function addressed(routes: Routes, above = ''): Promise<Addressed[]> {
  const nested = routes.map(async (route): Promise<Addressed[]> => {
    const address = route.path ? `${above}/${route.path}` : above;
    const below = route.children ?? ((await route.loadChildren?.()) as Routes | undefined) ?? [];
    return [[address, route], ...(await addressed(below, address))];
  });
  return (await Promise.all(nested)).flat();
}

export function screensOf(routes: Addressed[]): Promise<[address: string, screen: Type<object>][]> {
  const shown = routes.filter(([, it]) => it.loadComponent ?? (it.component && !it.children));
  return Promise.all(
    shown.map(async ([address, { component, loadComponent }]) => {
      const screen = component ?? (await loadComponent!());
      return [address, ('default' in screen ? screen.default : screen) as Type<object>];
    }),
  );
}
