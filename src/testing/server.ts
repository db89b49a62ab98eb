import { HttpTestingController, TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '../environments/environment';

/** The one request that is waiting for this route; `flush({ status: 200, data })` answers it. */
export function requestOf(rte: string, method = 'GET'): TestRequest {
  const url = `${environment.origin}/apiv1/${rte}`;
  return TestBed.inject(HttpTestingController).expectOne({ url, method });
}

/** Lets everything that is ready to go on do so. */
export function settle(ms = 0): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
