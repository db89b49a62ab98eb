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
  const positionNow = vi.fn<DevicePosition['ownFix']>();

  const make = (options?: ConstructorParameters<typeof Photos>[0]) =>
    TestBed.runInInjectionContext(() => new Photos(options));
  const take = (name: string, slot?: string) => {
    camera.mockResolvedValueOnce(`data:${name}`);
    return photos.take('camera', slot);
  };
  const at = (lat: number, lng: number) => ({ lat, lng, accuracy: 5, time: 0 });
  /** The uploads that have no reply yet. */
  const uploads = (): TestRequest[] => TestBed.inject(TestConnection).waiting.filter(({ data }) => data.img);
  const upload = (name: string) =>
    until(() => {
      const found = uploads().findLast(({ data }) => data.img === `data:${name}`);
      expect(found, name).toBeTruthy();
      return found!;
    });
  const store = async (name: string) => (await upload(name)).flush({ status: 200, data: `/${name}.jpg` });
  const urls = async () => (await photos.readyToSend())?.map(({ url }) => url);

  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.inject(PhotoService).openCamera = camera;
    TestBed.inject(LocationService).getLocationCoordinates = position;
    const device = TestBed.inject(DevicePosition);
    device.ownFix = positionNow;
    device.isAllowed = async () => true;
    photos = make();
  });

  it('holds back a form whose photo failed, until it is uploaded after all', async () => {
    await take('a');
    (await upload('a')).error();
    expect(await photos.readyToSend()).toBeUndefined();
    const [photo] = photos.all();
    expect(photo.state()).toBe('failed');

    photos.upload(photo);
    const second = await upload('a');
    second.onProgress!(75);
    expect(photo.percent()).toBe(75);
    second.flush({ status: 200, data: '/a.jpg' });
    expect(await urls()).toEqual(['/a.jpg']);
  });

  it('holds nothing back where the record carries the photo itself, of which there is one at a time', async () => {
    photos = make({ carried: () => true });
    await take('a', 'House');
    (await upload('a')).error();
    expect(await urls()).toEqual(['data:a']);
    camera.mockResolvedValueOnce('data:b');
    await photos.take('camera', 'House', photos.all()[0]);
    await store('b');
    expect(await urls()).toEqual(['/b.jpg']);
  });

  it('uploads one photo after the other, whatever becomes of the one before', async () => {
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

  it('knows what was taken away only until the next record begins', async () => {
    const draftForm = TestBed.runInInjectionContext(() => new DraftForm(() => 'comment', { photos }));
    TestBed.tick();
    await take('a', 'Before');
    await photos.remove(photos.all()[0]);
    expect([...photos.removed]).toEqual(['Before']);
    draftForm.reset();
    expect(photos.removed.size).toBe(0);
  });

  it('has a form wait for the upload that still runs', async () => {
    await take('a');
    let sent: unknown;
    const saving = urls().then((addresses) => (sent = addresses));
    await settle();
    expect(sent).toBeUndefined();
    expect(TestBed.inject(LoadingOverlay).isShown()).toBe(true);
    await store('a');
    expect(await saving).toEqual(['/a.jpg']);
  });

  it('has a form wait for the photo that the phone still makes ready', async () => {
    photos = make({ inline: true });
    let ready!: (photo: string) => void;
    camera.mockReturnValueOnce(new Promise((resolve) => (ready = resolve)));
    photos.take('camera');
    const saving = urls();
    await settle();
    ready('data:a');
    expect(await saving).toEqual(['data:a']);
  });

  it('expects no photo any more from a phone that has said nothing for long', async () => {
    vi.useFakeTimers();
    camera.mockReturnValueOnce(new Promise(() => undefined));
    photos.take('camera', 'Long View');
    await vi.advanceTimersByTimeAsync(19_000);
    expect(photos.expected()).toBe(true);
    await vi.advanceTimersByTimeAsync(2000);
    expect([photos.expected(), photos.busy()]).toEqual([false, true]);
    vi.useRealTimers();
  });

  it('leaves a late photo with the stage that it was started for', async () => {
    photos = make({ inline: true });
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
    const taken = photos.take('camera');
    expect(draftForm.unsaved()).toBe(true);
    await open('second');
    expect(draftForm.unsaved()).toBe(false);
    ready('data:late');
    expect(await taken).toBe(false);
    expect(await urls()).toEqual([]);
    await open('first');
    expect(await urls()).toEqual(['data:late']);
  });

  it('is there after the next login when the session ends while the phone makes it ready', async () => {
    await TestBed.inject(KeyValueStore).clear();
    const session = TestBed.inject(Session);
    session.openPosition({ user: { usr_id: 1 } });
    const open = () => {
      const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
      runInInjectionContext(screen, () => {
        photos = new Photos({ inline: true });
        new DraftForm(() => 'new bin', { photos });
      });
      TestBed.tick();
      return screen;
    };
    const screen = open();
    let ready!: (photo: string) => void;
    camera.mockReturnValueOnce(new Promise((resolve) => (ready = resolve)));
    const taken = photos.take('camera');
    session.expire();
    screen.destroy();
    ready('data:late');
    await taken;
    session.openPosition({ user: { usr_id: 1 } });
    open();
    await until(() => expect(photos.all()).toHaveLength(1));
  });

  it.each(['closed', 'left'])(
    'opens no camera for a form that is %s before its turn has come',
    async (how) => {
      const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
      photos = runInInjectionContext(screen, () => new Photos());
      const open = vi.fn(async () => 'data:a');
      let turn!: () => void;
      camera.mockImplementationOnce(async (_, around) => {
        await new Promise<void>((resolve) => (turn = resolve));
        return around!(open).catch(() => undefined);
      });
      const taken = photos.take('camera');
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

  it('keeps one that records carry themselves only once', async () => {
    photos = make({ inline: true });
    await take('a');
    const kept = JSON.stringify(photos.toDraft());
    expect(kept.match(/data:a/g)).toHaveLength(1);
    photos = make({ inline: true });
    photos.restore(JSON.parse(kept));
    expect(await urls()).toEqual(['data:a']);
  });

  it('takes one photo of each name, and no more than allowed under all names together', async () => {
    photos = make({ limit: 2, inline: true });
    expect(await take('a', 'Before')).toBe(true);
    expect(await photos.take('camera', 'Before')).toBe(false);
    expect(await take('c', 'After')).toBe(true);
    expect(await photos.take('camera', 'Later')).toBe(false);
    expect(camera).toHaveBeenCalledTimes(2);
    expect(await photos.readyToSend()).toMatchObject([
      { slot: 'Before', url: 'data:a' },
      { slot: 'After', url: 'data:c' },
    ]);
  });

  it('opens no camera for which another photo has left no room', async () => {
    photos = make({ limit: 1, inline: true });
    let next!: (first: unknown) => void;
    const first = new Promise((resolve) => (next = resolve));
    const open = vi.fn(async () => 'data:b');
    camera.mockImplementationOnce(async (_, around) => first.then(() => around!(open)));
    const second = photos.take('camera');
    next(await take('a'));
    await expect(second).rejects.toBeInstanceOf(Cancelled);
    expect(open).not.toHaveBeenCalled();
  });

  it('gives each photo the place where the camera was opened, however long the phone needs', async () => {
    photos = make({ located: true, inline: true });
    let lat = 16;
    positionNow.mockImplementation(async () => at(lat, 80));
    camera.mockImplementation(async () => `data:${lat++}`);
    await photos.take('camera');
    await photos.take('camera');
    expect(await photos.readyToSend()).toMatchObject([
      { at: { lat: 16, lng: 80 } },
      { at: { lat: 17, lng: 80 } },
    ]);
  });

  it('opens the camera only where photos may be taken', async () => {
    photos = make({ refuse: ({ lat }) => (lat > 16 ? 'you are out of the range' : undefined), inline: true });
    const toast = vi.spyOn(TestBed.inject(Messages), 'toast');
    position.mockResolvedValueOnce(at(17, 80));
    expect(await photos.take('camera')).toBe(false);
    expect(toast).toHaveBeenCalledWith('you are out of the range', 3000, expect.anything());
    position.mockResolvedValueOnce(undefined);
    expect(await photos.take('camera')).toBe(false);
    expect(camera).not.toHaveBeenCalled();

    position.mockResolvedValueOnce(at(16, 80));
    await take('a');
    expect(await photos.readyToSend()).toMatchObject([{ at: { lat: 16, lng: 80 } }]);

    photos = make({ refuse: () => 'you are out of the range', fenced: () => false, inline: true });
    expect(await take('b')).toBe(true);
  });

  it("removes a record's own photo only with its consent, and keeps new ones when the record is read again", async () => {
    const drop = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    photos = make({ drop });
    photos.start([{ url: '/old.jpg' }, { url: '/older.jpg' }]);
    await take('new');
    await store('new');
    await photos.remove(photos.all()[0]);
    expect(await urls()).toEqual(['/old.jpg', '/older.jpg', '/new.jpg']);
    await photos.remove(photos.all()[0]);
    expect(drop).toHaveBeenCalledWith('/old.jpg');
    photos.start([{ url: '/older.jpg' }]);
    expect(await urls()).toEqual(['/older.jpg', '/new.jpg']);
  });

  it('keeps its place, whatever a colleague has put there meanwhile', async () => {
    await take('new', 'Before');
    await store('new');
    photos.start([
      { url: '/theirs.jpg', slot: 'Before' },
      { url: '/after.jpg', slot: 'After' },
    ]);
    expect(await urls()).toEqual(['/after.jpg', '/new.jpg']);
    await photos.remove(photos.named('Before')!);
    expect(await urls()).toEqual(['/theirs.jpg', '/after.jpg']);
  });

  it('comes back after the phone has closed the app, and uploads what had not arrived', async () => {
    const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    photos = runInInjectionContext(screen, () => new Photos());
    photos.start([{ url: '/old.jpg' }]);
    await take('a', 'Before');
    await store('a');
    await take('b');
    await settle();
    const kept = TestBed.inject(KeyValueStore);
    await kept.set('form', photos.toDraft());
    screen.destroy();

    photos = make();
    photos.start([{ url: '/old.jpg' }]);
    photos.restore(await kept.get('form'));
    expect(photos.named('Before')?.data().image).toBe('data:a');
    await store('b');
    expect(await urls()).toEqual(['/old.jpg', '/a.jpg', '/b.jpg']);
  });
});
