import { TestBed } from '@angular/core/testing';
import { Loaded } from '@app/providers/loaded';
import { LoadStateComponent } from './load-state.component';

describe('LoadStateComponent', () => {
  it('tells loading, failed, empty and there from each other', async () => {
    const rows = new Loaded<string[]>([]);
    const fixture = TestBed.createComponent(LoadStateComponent);
    fixture.componentRef.setInput('loaded', rows);
    const element: HTMLElement = fixture.nativeElement;
    await fixture.whenStable();
    expect(element.querySelector('[aria-busy]')).toBeTruthy();

    rows.take(undefined);
    await fixture.whenStable();
    expect(element.textContent).toContain('Try Again');

    rows.take([]);
    await fixture.whenStable();
    expect(element.textContent).toContain('Nothing found');

    rows.take(['a']);
    await fixture.whenStable();
    expect(element.textContent).not.toMatch('Nothing found|Try Again');

    rows.take(undefined);
    await fixture.whenStable();
    expect(element.textContent).toContain('out of date');
  });
});
