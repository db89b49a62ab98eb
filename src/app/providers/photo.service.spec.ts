import { TestBed } from '@angular/core/testing';
import { environment } from '../../environments/environment';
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

  it('calls nobody when the user gives up', async () => {
    device.take.mockRejectedValue(new Error('cancelled'));
    await expect(photos.openCamera(clbk)).rejects.toThrow('cancelled');
    expect(clbk).not.toHaveBeenCalled();
  });

  it('needs no camera in development', async () => {
    environment.production = false;
    await photos.openCamera(clbk);
    expect(clbk.mock.calls[0][1]).toMatch(/^data:image\/jpeg;base64,/);
    expect(device.take).not.toHaveBeenCalled();
  });
});
