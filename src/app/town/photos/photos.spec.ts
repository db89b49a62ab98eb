import { TestBed } from '@angular/core/testing';
import { TestRequest, TestConnection, settle } from '../../../testing/server';
import { Cover } from '../../providers/cover';
import { Photos } from './photos';

describe('Photos', () => {
  let photos: Photos;
  /** The upload of a photo. */
  const upload = (image: string): TestRequest =>
    TestBed.inject(TestConnection).waiting.find(({ data }) => data.img === image)!;

  beforeEach(() => {
    photos = TestBed.runInInjectionContext(() => new Photos());
  });

  it('holds back a form whose photo failed, until it is uploaded after all', async () => {
    photos.add('a');
    upload('a').error();
    expect(await photos.settled()).toBeUndefined();
    expect(photos.all()[0].state()).toBe('failed');

    photos.upload(photos.all()[0]);
    upload('a').flush({ status: 200, data: '/a.jpg' });
    expect(await photos.settled()).toEqual(['/a.jpg']);
  });

  it('keeps each address with its photo, whichever upload ends first', async () => {
    photos.add('a');
    photos.add('b');
    photos.add('c');
    upload('c').flush({ status: 200, data: '/c.jpg' });
    upload('b').flush({ status: 200, data: '/b.jpg' });
    photos.remove(photos.all()[0]);
    upload('a').flush({ status: 200, data: '/a.jpg' });
    expect(await photos.settled()).toEqual(['/b.jpg', '/c.jpg']);
  });

  it('has a form wait for the upload that still runs', async () => {
    photos.add('a');
    let sent: string[] | undefined;
    const saving = photos.settled().then((addresses) => (sent = addresses));
    await settle();
    expect(sent).toBeUndefined();
    expect(TestBed.inject(Cover).on()).toBe(true);
    upload('a').flush({ status: 200, data: '/a.jpg' });
    expect(await saving).toEqual(['/a.jpg']);
  });
});
