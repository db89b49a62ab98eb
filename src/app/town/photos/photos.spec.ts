import { EnvironmentInjector, createEnvironmentInjector, runInInjectionContext, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TestConnection, TestRequest, settle, until } from '@testing/server';
import { Messages } from '@app/providers/messages';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { Session } from '@app/providers/api-service/session';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { DevicePosition } from '@app/providers/device/position';
import { DraftForm } from '@app/providers/forms/draft-form';
import { LocationService } from '@app/providers/position/location.service';
import { PhotoService } from '@app/providers/photo.service';
import { Cancelled } from '@app/providers/cancelled';
import { Photos } from './photos';

describe('Photos', () => {
  let photos: Photos;
  const camera = vi.fn<PhotoService['openCamera']>();
  const position = vi.fn<LocationService['getLocationCoordinates']>();
  const positionNow = vi.fn<DevicePosition['getNewLocation']>();

  const make = (options?: ConstructorParameters<typeof Photos>[0]) =>
    TestBed.runInInjectionContext(() => new Photos(options));
  const take = (name: string, slot?: string) => {
    camera.mockResolvedValueOnce(`data:${name}`);
    return photos.addPhoto('camera', slot);
  };
  const at = (lat: number, lng: number) => ({ lat, lng, accuracy: 5, time: 0 });
  /** The uploads that have no reply yet. */
  const uploads = (): TestRequest[] =>
    TestBed.inject(TestConnection).waitingRequests.filter(({ data }) => data.img);
  const upload = (name: string) =>
    until(() => {
      const found = uploads().findLast(({ data }) => data.img === `data:${name}`);
      expect(found, name).toBeTruthy();
      return found!;
    });
  const store = async (name: string) => (await upload(name)).flush({ status: 200, data: `/${name}.jpg` });
  const urls = async () => (await photos.prepareToSend())?.map(({ url }) => url);

  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.inject(PhotoService).openCamera = camera;
    TestBed.inject(LocationService).getLocationCoordinates = position;
    const device = TestBed.inject(DevicePosition);
    device.getNewLocation = positionNow;
    device.isAllowed = async () => true;
    photos = make();
  });

  it('prepareToSend() returns undefined when an upload has failed', async () => {
    await take('a');
    (await upload('a')).error();
    expect(await photos.prepareToSend()).toBeUndefined();
    const [photo] = photos.all();
    expect(photo.state()).toBe('failed');

    photos.upload(photo);
    const second = await upload('a');
    second.onProgress!(75);
    expect(photo.uploadPercent()).toBe(75);
    second.flush({ status: 200, data: '/a.jpg' });
    expect(await urls()).toEqual(['/a.jpg']);
  });

  it('with `attachesFailedPhotos`, prepareToSend() returns the image itself after a failed upload', async () => {
    photos = make({ attachesFailedPhotos: () => true });
    await take('a', 'House');
    (await upload('a')).error();
    expect(await urls()).toEqual(['data:a']);
    camera.mockResolvedValueOnce('data:b');
    await photos.addPhoto('camera', 'House', photos.all()[0]);
    await store('b');
    expect(await urls()).toEqual(['/b.jpg']);
  });

  it('uploads photos one after the other', async () => {
    for (const name of ['removed', 'lost', 'a', 'b']) await take(name);
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    const removed = await upload('removed');
    expect(uploads()).toEqual([removed]);
    photos.remove(photos.all()[0]);
    const lost = await upload('lost');
    expect(removed.signal.aborted).toBe(true);
    expect(uploads()).toEqual([lost]);
    expect(toast.mock.calls.filter(([text]) => text)).toEqual([]);
    lost.error();
    await store('a');
    photos.remove(photos.all()[0]);
    await store('b');
    expect(await urls()).toEqual(['/a.jpg', '/b.jpg']);
  });

  it('removedSlots is emptied when the form is reset', async () => {
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'comment', { photos }));
    TestBed.tick();
    await take('a', 'Before');
    await photos.remove(photos.all()[0]);
    expect([...photos.removedSlots]).toEqual(['Before']);
    draftForm.reset();
    expect(photos.removedSlots.size).toBe(0);
  });

  it('prepareToSend() waits for a running upload', async () => {
    await take('a');
    let sent: unknown;
    const saving = urls().then((addresses) => (sent = addresses));
    await settle();
    expect(sent).toBeUndefined();
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true);
    await store('a');
    expect(await saving).toEqual(['/a.jpg']);
  });

  it('prepareToSend() waits for a photo that is still being taken', async () => {
    photos = make({ sendsPhotosInline: true });
    let ready!: (photo: string) => void;
    camera.mockReturnValueOnce(new Promise((resolve) => (ready = resolve)));
    photos.addPhoto('camera');
    const saving = urls();
    await settle();
    ready('data:a');
    expect(await saving).toEqual(['data:a']);
  });

  it('isPhotoExpected() becomes false when no photo arrives for 20 s', async () => {
    vi.useFakeTimers();
    camera.mockReturnValueOnce(new Promise(() => undefined));
    photos.addPhoto('camera', 'Long View');
    await vi.advanceTimersByTimeAsync(19_000);
    expect(photos.isPhotoExpected()).toBe(true);
    await vi.advanceTimersByTimeAsync(2000);
    expect([photos.isPhotoExpected(), photos.isBusy()]).toEqual([false, true]);
    vi.useRealTimers();
  });

  it('adds a late photo to the form from which the camera was opened', async () => {
    photos = make({ sendsPhotosInline: true });
    const phone = TestBed.inject(KeyValueStore);
    await phone.clear();
    const read = vi.spyOn(phone, 'get');
    const stage = signal('first');
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(stage, { photos }));
    const open = async (name: string) => {
      stage.set(name);
      TestBed.tick();
      await Promise.all(read.mock.results.map(({ value }) => value));
      await settle();
      TestBed.tick();
    };
    await open('first');
    let ready!: (photo: string) => void;
    camera.mockReturnValueOnce(new Promise((resolve) => (ready = resolve)));
    const taken = photos.addPhoto('camera');
    expect(draftForm.hasUnsavedChanges()).toBe(true);
    await open('second');
    expect(draftForm.hasUnsavedChanges()).toBe(false);
    ready('data:late');
    expect(await taken).toBe(false);
    expect(await urls()).toEqual([]);
    await open('first');
    expect(await urls()).toEqual(['data:late']);
  });

  it('restores a photo after the next login when the session ended while the camera was open', async () => {
    await TestBed.inject(KeyValueStore).clear();
    const session = TestBed.inject(Session);
    session.storePosition({ user: { usr_id: 1 } });
    const open = () => {
      const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
      runInInjectionContext(screen, () => {
        photos = new Photos({ sendsPhotosInline: true });
        new DraftForm(() => 'new bin', { photos });
      });
      TestBed.tick();
      return screen;
    };
    const screen = open();
    let ready!: (photo: string) => void;
    camera.mockReturnValueOnce(new Promise((resolve) => (ready = resolve)));
    const taken = photos.addPhoto('camera');
    session.expire();
    screen.destroy();
    ready('data:late');
    await taken;
    session.storePosition({ user: { usr_id: 1 } });
    open();
    await until(() => expect(photos.all()).toHaveLength(1));
  });

  it.each(['closed', 'left'])(
    'addPhoto() opens no camera when the form was %s while the camera was busy',
    async (how) => {
      const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
      photos = runInInjectionContext(screen, () => new Photos());
      const open = vi.fn(async () => 'data:a');
      let turn!: () => void;
      camera.mockImplementationOnce(async (_, around) => {
        await new Promise<void>((resolve) => (turn = resolve));
        return around!(open).catch(() => undefined);
      });
      const taken = photos.addPhoto('camera');
      await until(() => expect(turn).toBeDefined());
      const here = location.href;
      if (how === 'closed') screen.destroy();
      else history.replaceState(null, '', '/benches');
      turn();
      expect(await taken).toBe(false);
      history.replaceState(null, '', here);
      expect(open).not.toHaveBeenCalled();
    },
  );

  it('toDraft() contains an inline photo only once', async () => {
    photos = make({ sendsPhotosInline: true });
    await take('a');
    const kept = JSON.stringify(photos.toDraft());
    expect(kept.match(/data:a/g)).toHaveLength(1);
    photos = make({ sendsPhotosInline: true });
    photos.restore(JSON.parse(kept));
    expect(await urls()).toEqual(['data:a']);
  });

  it('addPhoto() refuses a second photo for the same slot', async () => {
    photos = make({ limit: 2, sendsPhotosInline: true });
    expect(await take('a', 'Before')).toBe(true);
    expect(await photos.addPhoto('camera', 'Before')).toBe(false);
    expect(await take('c', 'After')).toBe(true);
    expect(await photos.addPhoto('camera', 'Later')).toBe(false);
    expect(camera).toHaveBeenCalledTimes(2);
    expect(await photos.prepareToSend()).toMatchObject([
      { slot: 'Before', url: 'data:a' },
      { slot: 'After', url: 'data:c' },
    ]);
  });

  it('addPhoto() opens no camera when another photo has reached the limit', async () => {
    photos = make({ limit: 1, sendsPhotosInline: true });
    let next!: (first: unknown) => void;
    const first = new Promise((resolve) => (next = resolve));
    const open = vi.fn(async () => 'data:b');
    camera.mockImplementationOnce(async (_, around) => first.then(() => around!(open)));
    const second = photos.addPhoto('camera');
    next(await take('a'));
    await expect(second).rejects.toBeInstanceOf(Cancelled);
    expect(open).not.toHaveBeenCalled();
  });

  it('saves each photo with the location where the camera was opened', async () => {
    photos = make({ savesLocation: true, sendsPhotosInline: true });
    let lat = 16;
    positionNow.mockImplementation(async () => at(lat, 80));
    camera.mockImplementation(async () => `data:${lat++}`);
    await photos.addPhoto('camera');
    await photos.addPhoto('camera');
    expect(await photos.prepareToSend()).toMatchObject([
      { at: { lat: 16, lng: 80 } },
      { at: { lat: 17, lng: 80 } },
    ]);
  });

  it('addPhoto() opens no camera when whyNotAllowed returns a message', async () => {
    photos = make({
      whyNotAllowed: ({ lat }) => (lat > 16 ? 'you are out of the range' : undefined),
      sendsPhotosInline: true,
    });
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    position.mockResolvedValueOnce(at(17, 80));
    expect(await photos.addPhoto('camera')).toBe(false);
    expect(toast).toHaveBeenCalledWith('you are out of the range', 3000, expect.anything());
    position.mockResolvedValueOnce(undefined);
    expect(await photos.addPhoto('camera')).toBe(false);
    expect(camera).not.toHaveBeenCalled();

    position.mockResolvedValueOnce(at(16, 80));
    await take('a');
    expect(await photos.prepareToSend()).toMatchObject([{ at: { lat: 16, lng: 80 } }]);

    photos = make({
      whyNotAllowed: () => 'you are out of the range',
      isLocationRestricted: () => false,
      sendsPhotosInline: true,
    });
    expect(await take('b')).toBe(true);
  });

  it('remove() keeps a stored photo when deleteStoredPhoto returns false', async () => {
    const drop = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    photos = make({ deleteStoredPhoto: drop });
    photos.setStoredPhotos([{ url: '/old.jpg' }, { url: '/older.jpg' }]);
    await take('new');
    await store('new');
    await photos.remove(photos.all()[0]);
    expect(await urls()).toEqual(['/old.jpg', '/older.jpg', '/new.jpg']);
    await photos.remove(photos.all()[0]);
    expect(drop).toHaveBeenCalledWith('/old.jpg');
    photos.setStoredPhotos([{ url: '/older.jpg' }]);
    expect(await urls()).toEqual(['/older.jpg', '/new.jpg']);
  });

  it("a new photo hides a colleague's photo in the same slot", async () => {
    await take('new', 'Before');
    await store('new');
    photos.setStoredPhotos([
      { url: '/theirs.jpg', slot: 'Before' },
      { url: '/after.jpg', slot: 'After' },
    ]);
    expect(await urls()).toEqual(['/after.jpg', '/new.jpg']);
    await photos.remove(photos.findBySlot('Before')!);
    expect(await urls()).toEqual(['/theirs.jpg', '/after.jpg']);
  });

  it("restore() uploads the draft's photos that have not been uploaded yet", async () => {
    const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    photos = runInInjectionContext(screen, () => new Photos());
    photos.setStoredPhotos([{ url: '/old.jpg' }]);
    await take('a', 'Before');
    await store('a');
    await take('b');
    await settle();
    const kept = TestBed.inject(KeyValueStore);
    await kept.set('form', photos.toDraft());
    screen.destroy();

    photos = make();
    photos.setStoredPhotos([{ url: '/old.jpg' }]);
    photos.restore(await kept.get('form'));
    expect(photos.findBySlot('Before')?.data().image).toBe('data:a');
    await store('b');
    expect(await urls()).toEqual(['/old.jpg', '/a.jpg', '/b.jpg']);
  });
});
