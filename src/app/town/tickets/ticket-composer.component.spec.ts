import { ComponentFixture, TestBed } from '@angular/core/testing';
import type { MockInstance } from 'vitest';
import { expectNoRequests, requestOf, settle, until } from '@testing/server';
import { Fix } from '@app/providers/device/position';
import { LocationService } from '@app/providers/position/location.service';
import { TicketComposerComponent } from './ticket-composer.component';

const HERE: Fix = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
const COMMENT = 'support/grievances/tickets/7/comment';

describe('TicketComposerComponent', () => {
  let screen: ComponentFixture<TicketComposerComponent>;
  let field: HTMLIonInputElement;
  let saved: number;
  let position: MockInstance<LocationService['getLocationCoordinates']>;

  const button = (name: string) =>
    [...document.querySelectorAll<HTMLElement>('ion-button, button')].find(
      (it) => it.ariaLabel === name || it.textContent?.trim() === name,
    );
  const send = () => screen.nativeElement.querySelector('form').dispatchEvent(new Event('submit'));
  const type = (value: string) => {
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
  };

  beforeEach(async () => {
    position = vi.spyOn(TestBed.inject(LocationService), 'getLocationCoordinates');
    position.mockResolvedValue(HERE);
    saved = 0;
    screen = TestBed.createComponent(TicketComposerComponent);
    screen.componentRef.setInput('tckt_id', 7);
    screen.componentRef.setInput('bar', true);
    screen.componentInstance.saved.subscribe(() => saved++);
    await screen.whenStable();
    field = screen.nativeElement.querySelector('ion-input');
  });

  it('sends nothing without a text', async () => {
    send();
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe('Please add comment.'));
  });

  it('keeps everything until it is saved, and sends it once', async () => {
    type('Done this morning');
    screen.componentRef.setInput('sheet', 'comment');
    await screen.whenStable();
    button('Location')!.click();
    await settle();

    send();
    send();
    await settle();
    requestOf(COMMENT, 'POST').flush({ status: 500 });
    await settle();
    expect(saved).toBe(0);

    send();
    await settle();
    const request = requestOf(COMMENT, 'POST');
    expect(request.data).toEqual({
      atchmnts: [],
      cmnt_tx: 'Done this morning',
      tckt_id: 7,
      lat: 16.5,
      lng: 80.6,
      ctzn_in: 0,
      r_in: 0,
    });
    request.flush({ status: 200 });
    await settle();
    expect(saved).toBe(1);

    type('One more');
    send();
    await settle();
    expect(requestOf(COMMENT, 'POST').data).toMatchObject({ cmnt_tx: 'One more', lat: null });
  });

  it('waits for its place, however slowly that is found, and does not go without it unasked', async () => {
    let find!: (fix?: Fix) => void;
    position.mockImplementation(() => new Promise((found) => (find = found)));
    screen.componentRef.setInput('sheet', 'comment');
    type('Done this morning');
    for (const found of [undefined, HERE]) {
      await screen.whenStable();
      button('Location')!.click();
      send();
      await settle();
      expectNoRequests();
      find(found);
      await settle();
      if (!found) expectNoRequests();
    }
    expect((await until(() => requestOf(COMMENT, 'POST'))).data).toMatchObject({ lat: 16.5 });
  });

  it('offers no more photos after one from the camera, until fewer than three are left', async () => {
    screen.componentRef.setInput('sheet', 'comment');
    await screen.whenStable();
    const photos = () => document.querySelectorAll('app-photo-previews img').length;
    const remove = async () => {
      button('Remove photo 1')!.click();
      await screen.whenStable();
    };
    const offered = () => !!button('Open Camera');

    for (let i = 1; i <= 4; i++) {
      button('Attachments')!.click();
      await until(() => expect(photos()).toBe(i));
    }
    expect(offered()).toBe(true);
    button('Open Camera')!.click();
    await until(() => expect([photos(), offered()]).toEqual([5, false]));
    await remove();
    await remove();
    expect(offered()).toBe(false);
    await remove();
    expect(offered()).toBe(true);
  });
});
