import { EnvironmentInjector, createEnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle, until } from '@testing/server';
import { Session } from '@app/providers/api-service/session';
import { DeviceCamera } from '@app/providers/device/camera';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Messages } from '@app/providers/messages';
import { PhotoService } from '@app/providers/photo.service';
import { PhotoRecovery } from './photo-recovery';
import { Photos } from './photos';

/** Android closes the app while the camera is open, and returns the photo after the restart. */
describe('a photo that the camera delivers after a restart', () => {
  let photos: Photos;
  let screen: EnvironmentInjector;
  let handOver: (photo: string) => void;
  const camera = vi.fn<PhotoService['openCamera']>();
  const names = () => photos.all().map((photo) => photo.data().image);

  const open = () => {
    screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    runInInjectionContext(screen, () => {
      photos = new Photos({ sendsPhotosInline: true });
      new DraftForm(() => 'new bin', { photos });
    });
    TestBed.tick();
  };
  const openUntilBack = async () => {
    open();
    await until(() => expect(photos.isRestored()).toBe(true));
  };
  const nothing = () => Promise.resolve();
  const take = (name: string, slot: string) => {
    camera.mockImplementationOnce((_, around) => around!(async () => name));
    return photos.addPhoto('camera', slot);
  };

  beforeEach(async () => {
    const device = TestBed.inject(DeviceCamera);
    Object.assign(device, { isNative: true });
    const photo = new Promise<string>((resolve) => (handOver = resolve));
    device.recoverPhoto = async () => ({ photo: await photo });
    TestBed.inject(PhotoService).openCamera = camera;
    TestBed.inject(Session).storePosition({ user: { usr_id: 1 } });

    // The photo "Before" is taken. The app is closed while the camera is open for "After".
    await openUntilBack();
    await take('data:before', 'Before');
    camera.mockImplementationOnce((_, around) => around!(() => new Promise(() => undefined)));
    photos.addPhoto('camera', 'After').catch(() => undefined);
    TestBed.tick();
    await settle(50);
    screen.destroy();
  });

  it.each([
    ['added to the draft of a closed form', nothing, () => openUntilBack(), ['before', 'after']],
    ['added to the open form', () => openUntilBack(), nothing, ['before', 'after']],
    ['added once to a form that is just opening', async () => open(), nothing, ['before', 'after']],
    [
      'added to a form that opens while the draft is written',
      async () => {
        const store = TestBed.inject(KeyValueStore);
        vi.spyOn(store, 'set').mockImplementationOnce(async (...args) => {
          await openUntilBack();
          return store.set(...args);
        });
      },
      nothing,
      ['before', 'after'],
    ],
    [
      'dropped when the form has a newer photo',
      async () => {
        await openUntilBack();
        const store = TestBed.inject(KeyValueStore);
        const wanted = await store.get('wanted photo');
        await take('data:newer', 'After');
        vi.spyOn(store, 'get').mockResolvedValueOnce(wanted);
      },
      nothing,
      ['before', 'newer'],
    ],
  ])('is %s', async (_, before, after, shown) => {
    await before();
    handOver('data:after');
    await TestBed.inject(PhotoRecovery).recover();
    await after();
    await settle(50);
    expect(names()).toEqual(shown.map((name) => `data:${name}`));
  });

  it('is sent with the form when the save has already begun', async () => {
    await openUntilBack();
    const sent = photos.prepareToSend();
    await settle(50);
    handOver('data:after');
    expect((await sent)?.map(({ url }) => url)).toEqual(['data:before', 'data:after']);
  });

  it("does not overwrite a draft that can't be read", async () => {
    const store = TestBed.inject(KeyValueStore);
    const set = vi.spyOn(store, 'set');
    const get = store.get.bind(store);
    store.get = (async (key: string, ms?: number, lost?: unknown) =>
      key.endsWith('/photos') ? lost : get(key, ms)) as typeof store.get;
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const offer = vi.spyOn(TestBed.inject(Messages), 'offerAction').mockResolvedValue(false);
    handOver('data:after');
    await TestBed.inject(PhotoRecovery).recover();
    await until(() =>
      expect([...toast.mock.calls, ...offer.mock.calls].join()).toContain('Please add it again.'),
    );
    expect(set).not.toHaveBeenCalled();
  });
});
