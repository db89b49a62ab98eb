import { TestBed } from '@angular/core/testing';
import { SwUpdate } from '@angular/service-worker';
import { Subject } from 'rxjs';
import { WebFiles } from './web-files';

describe('WebFiles', () => {
  it('takes a newer version only when the user says so', async () => {
    const versionUpdates = new Subject<{ type: string }>();
    const activateUpdate = vi.fn(() => new Promise(() => undefined));
    TestBed.configureTestingModule({
      providers: [{ provide: SwUpdate, useValue: { versionUpdates, activateUpdate } }],
    });
    TestBed.inject(WebFiles).follow();
    versionUpdates.next({ type: 'VERSION_READY' });
    versionUpdates.next({ type: 'VERSION_READY' });
    const reload = await vi.waitFor(() => {
      const button = document.querySelector('ion-toast')?.shadowRoot?.querySelector('button');
      expect(button?.textContent).toContain('Reload');
      return button!;
    });
    expect(activateUpdate).not.toHaveBeenCalled();
    reload.click();
    await vi.waitFor(() => expect(activateUpdate).toHaveBeenCalledOnce());
  });
});
