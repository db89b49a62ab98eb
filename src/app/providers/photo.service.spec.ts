import { TestBed } from '@angular/core/testing';
import { CapacitorException } from '@capacitor/core';
import { tap, until } from '@testing/server';
import { environment } from '@environment';
import { Messages } from './messages';
import { DeviceCamera } from './device/camera';
import { PhotoService } from './photo.service';

describe('PhotoService', () => {
  const device = { needsTap: false, takePhoto: vi.fn(), selectFromGallery: vi.fn() };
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
    [
      'no message when the user cancels',
      new CapacitorException('Cancelled', 'OS-PLUG-CAMR-0006' as never),
      undefined,
    ],
    [
      'no message when the user cancels in a browser',
      new CapacitorException('User cancelled photos app'),
      undefined,
    ],
    [
      'how to allow the camera when a browser denies it',
      new CapacitorException('User denied access to camera'),
      /allow/,
    ],
    [
      'how to allow the camera when the phone denies it',
      new CapacitorException('Denied', 'OS-PLUG-CAMR-0003' as never),
      /allow/,
    ],
    ['an error when the file cannot be read', new TypeError('Failed to fetch'), /could not be taken/],
  ])('openCamera() shows %s', async (_, error, message) => {
    device.takePhoto.mockRejectedValue(error);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    expect(await photos.openCamera()).toBeUndefined();
    expect(toast.mock.calls[0][0] || undefined).toEqual(message && expect.stringMatching(message));
  });

  it('openImgOptns() returns the selected photo after a tap on "Gallery"', async () => {
    device.selectFromGallery.mockResolvedValue('data:image/jpeg;base64,abcd');
    const photo = photos.openImgOptns('drain');
    await tap(button('Gallery'));
    expect(await photo).toBe('data:image/jpeg;base64,abcd');
  });

  it('openCamera() asks for another tap when the browser requires one to open the camera', async () => {
    device.needsTap = true;
    const open = vi.fn(async () => 'data:image/jpeg;base64,abcd');
    device.takePhoto.mockImplementation((_, around) => around(open));
    const photo = photos.openCamera();
    await until(() => expect(button('Go on')()).toBeTruthy());
    expect(open).not.toHaveBeenCalled();
    await tap(button('Go on'));
    expect(await photo).toBe('data:image/jpeg;base64,abcd');
  });

  it('openCamera() returns a test photo in development', async () => {
    environment.production = false;
    expect(await photos.openCamera()).toMatch(/^data:image\/jpeg;base64,/);
    expect(device.takePhoto).not.toHaveBeenCalled();
  });
});
