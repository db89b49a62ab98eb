import { ComponentFixture, TestBed } from '@angular/core/testing';
import { requestOf, typeInto, until } from '@testing/server';
import { localDay } from '@app/providers/days';
import { Modals } from '@app/ui/page/modals';
import { GrievanceFilterPage } from './grievance-filter.page';

const CATEGORIES = [
  ['Solid Waste', ['Garbage', 1], ['Bin', 2]],
  ['Drains', ['Blocked', 3], ['Smell', 4]],
].map(([tckt_ctgry_nm, ...subs], tckt_ctgry_id) => ({
  tckt_ctgry_id,
  tckt_ctgry_nm,
  tckt_sb_ctgry: (subs as [string, number][]).map(([name, id]) => ({
    tckt_sb_ctgry_id: id,
    tckt_sb_ctgry_nm: name,
  })),
}));
const SOURCES = [{ tckt_srce_id: 13, tckt_srce_nm: 'Portal' }];

describe('GrievanceFilterPage', () => {
  let screen: ComponentFixture<GrievanceFilterPage>;
  const find = (selector: string) => [...screen.nativeElement.querySelectorAll(selector)];
  const box = (name: string) => find('ion-checkbox').find(({ textContent }) => textContent.includes(name));
  const marked = () =>
    find('ion-checkbox')
      .filter(({ checked }) => checked)
      .map(({ textContent }) => textContent.trim());
  const tap = async (...names: string[]) => {
    for (const name of names) {
      box(name).dispatchEvent(new CustomEvent('ionChange'));
      await screen.whenStable();
    }
  };
  const apply = () => {
    find('ion-footer ion-button')[1].click();
    return vi.mocked(TestBed.inject(Modals).close).mock.lastCall?.[0];
  };

  const open = async (before?: object, settings?: object) => {
    vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    screen = TestBed.createComponent(GrievanceFilterPage);
    if (before) screen.componentRef.setInput('excludedTracks', before);
    screen.componentRef.setInput('settings', {
      heading: 'Filter',
      categories: 'open/grievances/ticket/categories/sub-categories/0',
      ...settings,
    });
    screen.autoDetectChanges();
    requestOf('open/grievances/ticket/categories/sub-categories/0').flush({ status: 200, data: CATEGORIES });
    if (!settings) requestOf('open/grievances/ticket/source').flush({ status: 200, data: SOURCES });
    await until(() => expect(find('ion-checkbox')).toHaveLength(settings ? 2 : 6));
  };

  it('selects all sub-categories when their category is selected', async () => {
    await open();
    await tap('Bin', 'Solid Waste');
    expect(marked()).toEqual(['Solid Waste [2]', 'Garbage', 'Bin']);
    expect(apply()).toMatchObject({ tckt_sb_ctgry_id: [2, 1] });
    await tap('Garbage');
    expect(marked()).toEqual(['Bin']);
    await tap('Garbage');
    expect(marked()).toEqual(['Solid Waste [2]', 'Garbage', 'Bin']);
    await tap('Solid Waste');
    expect(marked()).toEqual([]);
  });

  it('selects the categories of the current filter when it opens', async () => {
    await open({ tckt_sb_ctgry_id: ['3', 99, 4], tckt_srce_id: '13' });
    expect(marked()).toEqual(['Drains [2]', 'Blocked', 'Smell']);
    expect(apply()).toMatchObject({ tckt_sb_ctgry_id: [3, 4], tckt_srce_id: 13 });
  });

  it('returns the current filter when it is applied before the lists are loaded', async () => {
    const before = { tckt_sb_ctgry_id: [3, 4], tckt_srce_id: 13 };
    vi.spyOn(TestBed.inject(Modals), 'close').mockResolvedValue(true);
    screen = TestBed.createComponent(GrievanceFilterPage);
    screen.componentRef.setInput('excludedTracks', before);
    screen.componentRef.setInput('settings', { heading: 'Filter', categories: 'categories' });
    await screen.whenStable();
    expect(apply()).toMatchObject(before);
  });

  it('keeps selected categories that a search hides', async () => {
    await open();
    await tap('Garbage');
    const box = find('input[type=search]')[0] as HTMLInputElement;
    typeInto(box, 'smell');
    await until(() => expect(find('ion-checkbox')).toHaveLength(2));
    await tap('Smell');
    expect(apply()).toMatchObject({ tckt_sb_ctgry_id: [1, 4] });
  });

  it('leaves the period empty by default when the setting `selectsWholeCategories` is on', async () => {
    const none = { tckt_ctgry_id: [], tckt_sb_ctgry_id: '', date1: '', date2: '' };
    await open(undefined, { selectsWholeCategories: true });
    expect(apply()).toMatchObject(none);
    await tap('Drains');
    expect(apply()).toMatchObject({ ...none, tckt_ctgry_id: [1] });
    const before = { ...none, tckt_ctgry_id: [0], date1: '2025-01-31' };
    await open(before, { selectsWholeCategories: true });
    expect(apply()).toMatchObject({ ...before, date2: localDay() });
  });

  it('shows an error when the period ends before it begins', async () => {
    await open();
    screen.componentInstance['toDay'].set('2000-01-01');
    expect(apply()).toBeUndefined();
    await until(() =>
      expect(document.querySelector('ion-toast')?.message).toBe('From date cannot be greater than To date'),
    );
  });
});
