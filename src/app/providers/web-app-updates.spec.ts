import { TestBed } from '@angular/core/testing';
import { SwUpdate } from '@angular/service-worker';
import { Subject } from 'rxjs';
import { setForeground } from '@testing/foreground';
import { tap, until } from '@testing/server';
import { WebAppUpdates } from './web-app-updates';

describe('WebAppUpdates', () => {
  it('checks for a new version when the app returns to the foreground', async () => {
    const checkForUpdate = vi.fn(async () => false);
    TestBed.configureTestingModule({
      providers: [{ provide: SwUpdate, useValue: { versionUpdates: new Subject(), checkForUpdate } }],
    });
    TestBed.inject(WebAppUpdates).startChecking();
    setForeground(false);
    expect(checkForUpdate).not.toHaveBeenCalled();
    for (const isInFront of [true, false, true]) setForeground(isInFront);
    expect(checkForUpdate).toHaveBeenCalledOnce();
  });

  it('activates a new version only after a tap on "Reload"', async () => {
    const versionUpdates = new Subject<{ type: string }>();
    const activateUpdate = vi.fn(() => new Promise(() => undefined));
    TestBed.configureTestingModule({
      providers: [{ provide: SwUpdate, useValue: { versionUpdates, activateUpdate } }],
    });
    TestBed.inject(WebAppUpdates).startChecking();
    versionUpdates.next({ type: 'VERSION_READY' });
    versionUpdates.next({ type: 'VERSION_READY' });
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe('Update available!'));
    expect(activateUpdate).not.toHaveBeenCalled();
    await tap(() => document.querySelector('ion-toast')!.shadowRoot!.querySelector('button'));
    await until(() => expect(activateUpdate).toHaveBeenCalledOnce());
  });
});
