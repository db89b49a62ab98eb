import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { Modals } from '../page/modals';
import { ImagePreviewComponent } from './image-preview.component';

const photo = (colour: string) => ({
  url: `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9" fill="${colour}"/>`,
  caption: colour,
});

describe('ImagePreviewComponent', () => {
  const find = <E extends Element>(css: string) => [...document.querySelectorAll<E>(`ion-modal ${css}`)];
  /** The captions of the photo on the screen and of the selected thumbnail. */
  const shown = () => [
    ...find('figure')
      .filter((it) => Math.round(it.getBoundingClientRect().left) === 0)
      .map((it) => it.textContent.trim()),
    ...find<HTMLImageElement>('[aria-pressed=true] img').map((it) => it.alt),
  ];

  it('opens with the tapped photo', async () => {
    const photos = ['red', 'green', 'blue'].map(photo);
    TestBed.inject(Modals).open(ImagePreviewComponent, { photos, startIndex: 1 });
    await until(() => expect(shown()).toEqual(['green', 'green']));
    const [slides] = find('.slides');
    slides.scrollBy({ left: slides.clientWidth });
    await until(() => expect(shown()).toEqual(['blue', 'blue']));
    find<HTMLElement>('.strip button')[0].click();
    await until(() => expect(shown()).toEqual(['red', 'red']));
  });

  it('shows a placeholder when a photo cannot be loaded', async () => {
    TestBed.inject(Modals).open(ImagePreviewComponent, { photos: [{ url: 'data:image/jpeg,lost' }] });
    await until(() => expect(find<HTMLImageElement>('figure img')[0]?.naturalWidth).toBeGreaterThan(0));
  });
});
