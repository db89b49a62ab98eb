import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { enterScreen } from '@testing/screen';
import { expectNoRequests, requestOf, requestsOf, settle, tap, typeInto, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { DevicePosition, Fix } from '@app/providers/device/position';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import CommisionerFldVstComponent from './commisioner-fld-vst.component';

const SAMPLE = { latitude: 16.5, longitude: 80.6 };
const FIX: Fix = { lat: 16.5, lng: 80.6, accuracy: 5, time: 0 };
const VISITS = 'CmsnrVst/cmsnr-fld-vst/get-fld-vst';

/** Opens the screen, and enters a photo, a category and a comment. */
async function entered(stillAt: () => Fix | undefined) {
  const checkGPSPermission = vi.fn();
  const lctndtas$ = signal(SAMPLE);
  const locationStatus$ = signal({ isLocationFetching: false, locationStatus: 'orange' });
  const tracker = {
    latestLocation: stillAt,
    recentLocation: stillAt,
    trackOnThisScreen: () => undefined,
    lookUpPlaceNames: async () => SAMPLE,
  };
  const service = { ...tracker, checkGPSPermission, lctndtas$, locationStatus$ };
  TestBed.configureTestingModule({
    providers: [
      { provide: LocationFetchService, useValue: service },
      { provide: DevicePosition, useValue: { getLocation: async () => 'missing' } },
    ],
  });
  const messages = TestBed.inject(Messages);
  const toast = vi.spyOn(messages, 'toast').mockReturnValue();
  const confirm = vi.spyOn(messages, 'confirm');
  const screen = TestBed.createComponent(CommisionerFldVstComponent);
  screen.autoDetectChanges();
  enterScreen(screen);
  requestOf(VISITS).flush({ status: 200, data: [] });
  requestOf('CmsnrVst/get-cmsnr-ctgry').flush({ status: 200, data: [{ ctgry_id: 4, ctgry_nm: 'Drains' }] });
  const find = (css: string) => screen.nativeElement.querySelector(css);
  const write = async (text: string) => {
    typeInto(find('textarea'), text);
    await settle();
  };
  const submit = () => tap(() => find('ion-footer ion-button'));
  const sent = () => until(() => requestOf('CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst', 'POST'));

  await tap(() => find('app-photo-field button'));
  (await until(() => requestOf('support/upload/image', 'POST'))).flush({ status: 200, data: '/1.jpg' });
  await tap(() => find('ion-checkbox'));
  await write('Clean');
  // When the user starts typing, the app notes which visits exist.
  requestOf(VISITS).flush({ status: 200, data: [] });
  return { checkGPSPermission, toast, confirm, find, write, submit, sent };
}

describe('CommisionerFldVstComponent', () => {
  it('sends a visit only if the current location is known', async () => {
    const here: { at?: Fix } = {};
    const { checkGPSPermission, toast, find, submit, sent } = await entered(() => here.at);

    await submit();
    await until(() => expect(toast).toHaveBeenCalledWith('Location not available.', 3000, {}));
    expect(checkGPSPermission).toHaveBeenCalled();
    expectNoRequests();

    here.at = FIX;
    await submit();
    const visit = await sent();
    expect(visit.data).toMatchObject({
      id: 1,
      imageUrls: ['/1.jpg'],
      comment: 'Clean',
      location: SAMPLE,
      selectctgry: [4],
    });
    visit.flush({ status: 200 });
    await until(() => expect(find('textarea').value).toBe(''));
    expect(requestsOf(VISITS)).toHaveLength(1);
  });

  it('saves a corrected visit as a second one when the first reply was lost', async () => {
    const { confirm, find, write, submit, sent } = await entered(() => FIX);
    const recorded = { date: '2026-12-24 07:00:00', attachments: ['/1.jpg'], comment: 'Clean' };
    const list = async (...visits: object[]) =>
      (await until(() => requestOf(VISITS))).flush({ status: 200, data: visits });

    await submit();
    (await sent()).error();
    (await until(() => requestOf(VISITS))).error();
    await settle();
    await write('Not clean');
    confirm.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    await submit();
    await list(recorded);
    await until(() => expect(confirm).toHaveBeenCalledOnce());
    expect(find('textarea').value).toBe('Not clean');

    await submit();
    await list(recorded);
    await list(recorded);
    (await sent()).error();
    await list(recorded);
    await settle();
    expect(find('textarea').value).toBe('Not clean');

    await submit();
    await list(recorded, { ...recorded, date: '2026-12-24 07:05:00', comment: 'Not clean' });
    await until(() => expect(find('textarea').value).toBe(''));
  });
});
