import { ComponentFixture, TestBed } from '@angular/core/testing';
import type { MockInstance } from 'vitest';
import { expectNoRequests, requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { Fix } from '@app/providers/device/position';
import { LocationService } from '@app/providers/position/location.service';
import { createSharedTicket } from './shared-ticket';
import { TicketComposerComponent } from './ticket-composer.component';

const HERE: Fix = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
const COMMENT = 'support/grievances/tickets/7/comment';
const HISTORY = 'open/grievances/ticket/7/history/grouped';

describe('TicketComposerComponent', () => {
  let screen: ComponentFixture<TicketComposerComponent>;
  let field: HTMLIonInputElement;
  let position: MockInstance<LocationService['getLocationCoordinates']>;

  const button = (name: string) =>
    [...document.querySelectorAll<HTMLElement>('ion-button, button')].find(
      (it) => it.ariaLabel === name || it.textContent?.trim() === name,
    );
  const send = () => screen.nativeElement.querySelector('form').dispatchEvent(new Event('submit'));
  const type = async (value: string) => {
    await settle();
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
    (await until(() => requestOf(HISTORY))).flush({ status: 200, data: [] });
  };

  beforeEach(async () => {
    position = vi.spyOn(TestBed.inject(LocationService), 'getLocationCoordinates');
    position.mockResolvedValue(HERE);
    screen = TestBed.createComponent(TicketComposerComponent);
    screen.componentRef.setInput('tckt_id', 7);
    screen.componentRef.setInput('showsBar', true);
    await screen.whenStable();
    field = screen.nativeElement.querySelector('ion-input');
  });

  it('shows an error when the comment is empty', async () => {
    send();
    await until(() => expect(document.querySelector('ion-toast')?.message).toBe('Please add comment.'));
  });

  it('keeps the text and the location when the server refuses the comment', async () => {
    await type('Done this morning');
    screen.componentRef.setInput('sheet', 'comment');
    await screen.whenStable();
    button('Location')!.click();
    await settle();

    send();
    send();
    await settle();
    (await until(() => requestOf(COMMENT, 'POST'))).flush({ status: 500 });
    await settle();

    send();
    await settle();
    const changed = vi.fn();
    screen.componentInstance.changed.subscribe(changed);
    const request = await until(() => requestOf(COMMENT, 'POST'));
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
    await until(() => expect(changed).toHaveBeenCalledOnce());

    await type('One more');
    send();
    await settle();
    expect((await until(() => requestOf(COMMENT, 'POST'))).data).toMatchObject({
      cmnt_tx: 'One more',
      lat: null,
    });
  });

  it('sends a comment only after its location is found', async () => {
    let find!: (fix?: Fix) => void;
    position.mockImplementation(() => new Promise((found) => (find = found)));
    screen.componentRef.setInput('sheet', 'comment');
    await type('Done this morning');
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

  it('hides the photo buttons after a photo from the camera', async () => {
    screen.componentRef.setInput('sheet', 'comment');
    await screen.whenStable();
    const photos = () => document.querySelectorAll('app-photo-previews img').length;
    const remove = async () => {
      button('Remove photo 1')!.click();
      await screen.whenStable();
    };
    const offered = () => !!button('Open Camera');

    button('Open Camera')!.click();
    const upload = await until(() => requestOf('support/upload/image', 'POST'));
    await until(() => expect(offered()).toBe(false));
    upload.flush({ status: 200, data: { url: '/uploads/1.jpg' } });
    await settle(100);
    expect(offered()).toBe(false);
    await remove();
    expect(offered()).toBe(true);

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

  describe('on a ticket that colleagues can change', () => {
    const read = async (clse_in: 0 | 1, group: object = {}) => {
      const details = await until(() => requestOf('support/ticket/details/7'));
      details.flush({ status: 200, data: [{ tckt_id: 7, clse_in, tckt_stts_id: 3 }] });
      for (const history of requestsOf(HISTORY)) history.flush({ status: 200, data: [group] });
    };
    const reopen = () => {
      screen.componentRef.setInput('sheet', 'reopen');
      return tap(() => button('Submit'));
    };
    const expectToast = (text: string) =>
      until(() =>
        expect([...document.querySelectorAll('ion-toast')].map(({ message }) => message).join()).toContain(
          text,
        ),
      );

    beforeEach(async () => {
      TestBed.inject(Session).storeRecord('UsrDtls', { user: { usr_id: 11, fst_nm: 'Lakshmi' } });
      const seen = { ticket: { tckt_id: 7, clse_in: 1 as const }, history: [] };
      const shared = createSharedTicket(
        () => 7,
        () => seen,
      );
      screen.componentRef.setInput('sharedTicket', shared);
      await type('Still dirty');
    });

    it('finds a saved comment by its author after a lost reply', async () => {
      send();
      (await until(() => requestOf(COMMENT, 'POST'))).error();
      const data = [{ fst_nm: 'Lakshmi', cmnt_tx: 'Still dirty' }];
      (await until(() => requestOf(HISTORY))).flush({ status: 200, data });
      await expectToast('Comment saved successfully.');
    });

    it('re-opens the ticket when a comment with the same text may already be saved', async () => {
      send();
      (await until(() => requestOf(COMMENT, 'POST'))).error();
      (await until(() => requestOf(HISTORY))).error();
      await expectToast('may be done already');
      await reopen();
      await read(1, { cmnt_tx: 'Still dirty' });
      expect((await until(() => requestOf(COMMENT, 'POST'))).data).toMatchObject({ r_in: 1 });
    });

    it('does not send "Reopen" when a colleague has already re-opened the ticket', async () => {
      await reopen();
      await read(0);
      await expectToast('already open again');
      await until(() => expect(screen.componentInstance.sheet()).toBeUndefined());
      send();
      const request = await until(() => requestOf(COMMENT, 'POST'));
      expect(request.data).toMatchObject({ cmnt_tx: 'Still dirty', r_in: 0 });
    });

    it.each([
      ["succeeds when the ticket has the user's comment", 'STILL DIRTY', 'Comment saved successfully.'],
      ["fails when the ticket has only a colleague's comment", 'Not ours', 'Session got expired'],
    ])('after a lost reply, "Reopen" %s', async (_, cmnt_tx, text) => {
      await reopen();
      await read(1);
      const request = await until(() => requestOf(COMMENT, 'POST'));
      expect(request.data).toMatchObject({ cmnt_tx: 'Still dirty', r_in: 1 });
      request.error();
      await read(0, { cmnt_tx });
      await expectToast(text);
    });
  });
});
