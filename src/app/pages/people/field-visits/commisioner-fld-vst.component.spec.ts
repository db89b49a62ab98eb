import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expectNoRequests, requestOf, requestsOf, settle, tap, until } from '@testing/server';
import { Messages } from '@app/providers/api-service/messages';
import { LocationFetchService } from '@app/providers/location-fetch.service';
import { CommisionerFldVstComponent } from './commisioner-fld-vst.component';

describe('CommisionerFldVstComponent', () => {
  it('sends a visit only with the place where the commissioner is now', async () => {
    const sample = { latitude: 16.5, longitude: 80.6 };
    const here = vi.fn().mockReturnValueOnce(undefined).mockReturnValue(sample);
    const checkGPSPermission = vi.fn();
    const lctndtas$ = signal(sample); // an old one
    const locationStatus$ = signal({ isLocationFetching: false, locationStatus: 'orange' });
    const service = { here, checkGPSPermission, lctndtas$, locationStatus$ };
    TestBed.configureTestingModule({ providers: [{ provide: LocationFetchService, useValue: service }] });
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast').mockReturnValue();

    const screen = TestBed.createComponent(CommisionerFldVstComponent);
    screen.autoDetectChanges();
    screen.componentInstance.ionViewWillEnter();
    requestOf('CmsnrVst/cmsnr-fld-vst/get-fld-vst').flush({ status: 200, data: [] });
    requestOf('CmsnrVst/get-cmsnr-ctgry').flush({ status: 200, data: [{ ctgry_id: 4, ctgry_nm: 'Drains' }] });
    const find = (css: string) => screen.nativeElement.querySelector(css);
    await tap(() => find('app-photo-field button'));
    (await until(() => requestOf('support/upload/image', 'POST'))).flush({ status: 200, data: '/1.jpg' });
    await tap(() => find('ion-checkbox'));
    const box: HTMLTextAreaElement = find('textarea');
    box.value = 'Clean';
    box.dispatchEvent(new Event('input'));
    await settle();

    await tap(() => find('ion-footer ion-button'));
    await until(() =>
      expect(toast).toHaveBeenCalledWith('Location not available.', 3000, { outcome: 'failure' }),
    );
    expect(checkGPSPermission).toHaveBeenCalled();
    expectNoRequests();

    await tap(() => find('ion-footer ion-button'));
    const visit = await until(() => requestOf('CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst', 'POST'));
    expect(visit.data).toMatchObject({
      id: 1,
      imageUrls: ['/1.jpg'],
      comment: 'Clean',
      location: sample,
      selectctgry: [4],
    });
    visit.flush({ status: 200 });
    await until(() => expect(box.value).toBe(''));
    expect(requestsOf('CmsnrVst/cmsnr-fld-vst/get-fld-vst')).toHaveLength(1);
  });
});
