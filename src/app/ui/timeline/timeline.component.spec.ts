import { TestBed } from '@angular/core/testing';
import { TimelineComponent, TimelineItem } from './timeline.component';

describe('TimelineComponent', () => {
  it.each<[what: string, items: TimelineItem[], opens: boolean]>([
    ['no button to open pictures for a comment', [{ text: 'Seen' }], false],
    ['no button to open pictures for a recording', [{ file: '/a.aac', type: 'audio/aac' }], false],
    ['a button to open the pictures of a comment', [{ text: 'Seen' }, { file: '/a.jpg' }], true],
  ])('shows %s', async (_, items, opens) => {
    const timeline = TestBed.createComponent(TimelineComponent);
    timeline.componentRef.setInput('entries', [{ items }]);
    await timeline.whenStable();
    expect(!!timeline.nativeElement.querySelector('.items > button')).toBe(opens);
  });
});
