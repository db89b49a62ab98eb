import { TestBed } from '@angular/core/testing';
import { CapacitorException } from '@capacitor/core';
import { environment } from '../../environments/environment';
import { Messages } from './api-service/messages';
import { DeviceCamera } from './device/camera';
import { PhotoService } from './photo.service';

describe('PhotoService', () => {
  const device = { take: vi.fn(), choose: vi.fn() };
  const clbk = vi.fn();
  let photos: PhotoService;

  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.configureTestingModule({ providers: [{ provide: DeviceCamera, useValue: device }] });
    photos = TestBed.inject(PhotoService);
    environment.production = true;
  });

  it('hands over every picture as JPEG', async () => {
    device.choose.mockResolvedValue(new Blob(['photo'], { type: 'image/png' }));
    await photos.openGallery(clbk);
    expect(clbk.mock.calls).toEqual([[null, `data:image/jpeg;base64,${btoa('photo')}`]]);
  });

  it.each([
    ['the user gave up', new CapacitorException('Cancelled', 'OS-PLUG-CAMR-0006' as never), undefined],
    ['the user gave up in a browser', new CapacitorException('User cancelled photos app'), undefined],
    [
      'the app may not use the camera',
      new CapacitorException('Denied', 'OS-PLUG-CAMR-0003' as never),
      /allow/,
    ],
    ['the file can not be read', new TypeError('Failed to fetch'), /could not be taken/],
  ])('calls nobody when %s', async (_, error, told) => {
    device.take.mockRejectedValue(error);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    await expect(photos.openCamera(clbk)).rejects.toBe(error);
    expect(clbk).not.toHaveBeenCalled();
    expect(toast.mock.calls[0][0] || undefined).toEqual(told && expect.stringMatching(told));
  });

  it('needs no camera in development', async () => {
    environment.production = false;
    await photos.openCamera(clbk);
    expect(clbk.mock.calls[0][1]).toMatch(/^data:image\/jpeg;base64,/);
    expect(device.take).not.toHaveBeenCalled();
  });
});
