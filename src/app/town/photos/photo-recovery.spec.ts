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
describe('A late photo', () => {
  let photos: Photos;
  let screen: EnvironmentInjector;
  let handOver: (photo: string) => void;
  const camera = vi.fn<PhotoService['openCamera']>();
  const names = () => photos.all().map((photo) => photo.data().image);

  const open = () => {
    screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    runInInjectionContext(screen, () => {
      photos = new Photos({ inline: true });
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
    return photos.take('camera', slot);
  };

  beforeEach(async () => {
    const device = TestBed.inject(DeviceCamera);
    Object.assign(device, { isNative: true });
    const photo = new Promise<string>((resolve) => (handOver = resolve));
    device.recoverPhoto = async () => ({ photo: await photo });
    TestBed.inject(PhotoService).openCamera = camera;
    TestBed.inject(Session).openPosition({ user: { usr_id: 1 } });

    // The photo "Before" is taken. The app is closed while the camera is open for "After".
    await openUntilBack();
    await take('data:before', 'Before');
    camera.mockImplementationOnce((_, around) => around!(() => new Promise(() => undefined)));
    photos.take('camera', 'After').catch(() => undefined);
    TestBed.tick();
    await settle(50);
    screen.destroy();
  });

  it.each([
    ['is kept for a form that opens later', nothing, () => openUntilBack(), ['before', 'after']],
    ['comes into the open form', () => openUntilBack(), nothing, ['before', 'after']],
    ['shows once in a form that opens just then', async () => open(), nothing, ['before', 'after']],
    [
      'comes into a form that has read what was kept just before it',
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
      'makes room for a newer one, taken while a slow phone reads what it was for',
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
  ])('%s', async (_, before, after, shown) => {
    await before();
    handOver('data:after');
    await TestBed.inject(PhotoRecovery).follow();
    await after();
    await settle(50);
    expect(names()).toEqual(shown.map((name) => `data:${name}`));
  });

  it('goes out with a form that is sent before it is there', async () => {
    await openUntilBack();
    const sent = photos.readyToSend();
    await settle(50);
    handOver('data:after');
    expect((await sent)?.map(({ url }) => url)).toEqual(['data:before', 'data:after']);
  });

  it('goes over nothing that can not be read', async () => {
    const store = TestBed.inject(KeyValueStore);
    const set = vi.spyOn(store, 'set');
    const get = store.get.bind(store);
    store.get = (async (key: string, ms?: number, lost?: unknown) =>
      key.endsWith('/photos') ? lost : get(key, ms)) as typeof store.get;
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const offer = vi.spyOn(TestBed.inject(Messages), 'offer').mockResolvedValue(false);
    handOver('data:after');
    await TestBed.inject(PhotoRecovery).follow();
    await until(() =>
      expect([...toast.mock.calls, ...offer.mock.calls].join()).toContain('Please add it again.'),
    );
    expect(set).not.toHaveBeenCalled();
  });
});
