import { TestBed } from '@angular/core/testing';
import { until } from '@testing/server';
import { AreaColumn, AreaTableComponent } from './area-table.component';

interface Town {
  name: string;
  staff?: number | null;
}

describe('AreaTableComponent', () => {
  it('renumbers the rows after a search', async () => {
    const rows: Town[] = [
      { name: 'Sagaram', staff: 4 },
      { name: 'కొత్తపేట', staff: null },
      { name: 'Devanagar' },
    ];
    const columns: AreaColumn<Town>[] = [
      ['ULB', 'name'],
      ['Total', 'staff'],
      ['%', ({ staff }) => staff && `${staff}%`],
    ];
    const fixture = TestBed.createComponent(AreaTableComponent<Town>);
    for (const [name, value] of Object.entries({ rows, columns })) fixture.componentRef.setInput(name, value);
    const opened: Town[] = [];
    fixture.componentInstance.opened.subscribe((town) => opened.push(town));
    const buttons = () => [...fixture.nativeElement.querySelectorAll('button')] as HTMLElement[];
    const texts = () => buttons().map((it) => it.innerText.replace(/\s+/g, ' '));

    await until(() => expect(texts()).toHaveLength(3));
    expect(texts().slice(0, 2)).toEqual(['1 Sagaram Total 4 % 4%', '2 కొత్తపేట Total 0 %']);

    fixture.componentRef.setInput('search', 'nagar');
    await until(() => expect(texts()).toEqual(['1 Devanagar Total 0 %']));
    buttons()[0].click();
    expect(opened[0]).toBe(rows[2]);

    fixture.componentRef.setInput('isLowestLevel', true);
    await until(() => expect(buttons()).toEqual([]));
  });
});
