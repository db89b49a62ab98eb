import { TestBed } from '@angular/core/testing';
import { until } from '../../../testing/server';
import { Messages } from './messages';

describe('Messages', () => {
  const boxes = () =>
    [...document.querySelectorAll('ion-toast')].map((toast) =>
      toast.shadowRoot!.querySelector('.toast-wrapper')!.getBoundingClientRect(),
    );

  it('shows a second message below the first, and none twice', async () => {
    const messages = TestBed.inject(Messages);
    await messages.toast('Not saved', 9000);
    await messages.toast('Not loaded', 9000);
    await messages.toast('Not saved', 9000);
    await until(() => {
      const [first, second, ...more] = boxes();
      expect(first.height).toBeGreaterThan(0);
      expect(second.top).toBeGreaterThanOrEqual(first.bottom);
      expect(more).toEqual([]);
    });
  });
});
