import { TestBed } from '@angular/core/testing';
import { CapacitorException } from '@capacitor/core';
import { tap, until } from '@testing/server';
import { environment } from '@environment';
import { Messages } from './messages';
import { DeviceCamera } from './device/camera';
import { PhotoService } from './photo.service';

describe('PhotoService', () => {
  const device = { needsTap: false, take: vi.fn(), choose: vi.fn() };
  let photos: PhotoService;
  const button = (text: string) => () =>
    [...document.querySelectorAll<HTMLElement>('ion-action-sheet button, ion-alert button')].find((it) =>
      it.textContent?.includes(text),
    );

  beforeEach(() => {
    vi.resetAllMocks();
    device.needsTap = false;
    TestBed.configureTestingModule({ providers: [{ provide: DeviceCamera, useValue: device }] });
    photos = TestBed.inject(PhotoService);
    environment.production = true;
  });

  it.each([
    ['the user gave up', new CapacitorException('Cancelled', 'OS-PLUG-CAMR-0006' as never), undefined],
    ['the user gave up in a browser', new CapacitorException('User cancelled photos app'), undefined],
    [
      'the app may not use the camera, in other words',
      new CapacitorException('User denied access to camera'),
      /allow/,
    ],
    [
      'the app may not use the camera',
      new CapacitorException('Denied', 'OS-PLUG-CAMR-0003' as never),
      /allow/,
    ],
    ['the file can not be read', new TypeError('Failed to fetch'), /could not be taken/],
  ])('gives no photo when %s', async (_, error, message) => {
    device.take.mockRejectedValue(error);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    expect(await photos.openCamera()).toBeUndefined();
    expect(toast.mock.calls[0][0] || undefined).toEqual(message && expect.stringMatching(message));
  });

  it('takes the photo from where the user chooses', async () => {
    device.choose.mockResolvedValue('data:image/jpeg;base64,abcd');
    const photo = photos.openImgOptns('drain');
    await tap(button('Gallery'));
    expect(await photo).toBe('data:image/jpeg;base64,abcd');
  });

  it('has the user tap again where the browser would not open the camera otherwise', async () => {
    device.needsTap = true;
    const open = vi.fn(async () => 'data:image/jpeg;base64,abcd');
    device.take.mockImplementation((_, around) => around(open));
    const photo = photos.openCamera();
    await until(() => expect(button('Go on')()).toBeTruthy());
    expect(open).not.toHaveBeenCalled();
    await tap(button('Go on'));
    expect(await photo).toBe('data:image/jpeg;base64,abcd');
  });

  it('needs no camera in development', async () => {
    environment.production = false;
    expect(await photos.openCamera()).toMatch(/^data:image\/jpeg;base64,/);
    expect(device.take).not.toHaveBeenCalled();
  });
});
