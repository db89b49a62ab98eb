import { TestBed } from '@angular/core/testing';
import { until } from '../../../testing/server';
import { Messages } from './messages';

it('shows each outcome in place of the one before, and none twice', async () => {
  const shown = () => [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  const messages = TestBed.inject(Messages);
  messages.offer('Update available!', 'Reload');
  messages.toast('Not saved', 9000);
  messages.toast('Not loaded', 9000);
  messages.toast('Not loaded', 9000);
  await until(() => expect(shown()).toEqual(['Update available!', 'Not loaded']));
});
