import { TestBed } from '@angular/core/testing';
import { TimelineComponent, TimelineItem } from './timeline.component';

describe('TimelineComponent', () => {
  it.each<[what: string, items: TimelineItem[], opens: boolean]>([
    ['a comment', [{ text: 'Seen' }], false],
    ['a recording', [{ file: '/a.aac', type: 'audio/aac' }], false],
    ['a comment with a picture', [{ text: 'Seen' }, { file: '/a.jpg' }], true],
  ])('shows a button to open pictures only for entries with a picture: %s', async (_, items, opens) => {
    const timeline = TestBed.createComponent(TimelineComponent);
    timeline.componentRef.setInput('entries', [{ items }]);
    await timeline.whenStable();
    expect(!!timeline.nativeElement.querySelector('.items > button')).toBe(opens);
  });
});
