import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '../environments/environment';

/** The one request that is waiting for this route; `flush({ status: 200, data })` answers it. */
export function requestOf(rte: string, method = 'GET'): TestRequest {
  const url = `${environment.origin}/apiv1/${rte}`;
  return TestBed.inject(HttpTestingController).expectOne({ url, method });
}

/** Lets everything that is ready to go on do so. What takes its time is waited for with `until`. */
export function settle(ms = 0): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Tries frame by frame until nothing is thrown any more, however slow the machine and whatever the clock says. */
export async function until<T>(attempt: () => T): Promise<T> {
  const end = performance.now() + 15_000;
  for (;;) {
    try {
      return attempt();
    } catch (missing) {
      if (performance.now() > end) throw missing;
      await new Promise(requestAnimationFrame);
    }
  }
}

/** Taps something as soon as the user can see it. */
export function tap(find: () => HTMLElement | null | undefined): Promise<void> {
  return until(() => {
    const found = find();
    expect(found?.checkVisibility()).toBe(true);
    found!.click();
  });
}
