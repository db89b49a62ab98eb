import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormField, form } from '@angular/forms/signals';
import { tap, typeInto, until } from '@testing/server';
import { Loadable } from '@app/providers/loadable';
import { SearchSelectComponent, SearchSelectManyComponent } from './search-select.component';

interface Ward {
  id: number;
  name: string;
}

@Component({
  selector: 'app-ward-form',
  imports: [FormField, SearchSelectComponent, SearchSelectManyComponent],
  template: `
    <app-search-select idKey="id" nameKey="name" [options]="wards" [formField]="fields.ward" />
    <app-search-select-many idKey="id" nameKey="name" [options]="wards" [formField]="fields.wards" />
  `,
})
class WardFormComponent {
  readonly wards: Ward[] = ['Gandhi Nagar', 'Lake View', 'Lake Road', 'పాత బస్తీ'].map((name, id) => ({
    id,
    name,
  }));
  readonly value = signal<{ ward: Ward | null; wards: readonly Ward[] }>({ ward: null, wards: [] });
  readonly fields = form(this.value);
}

describe('SearchSelectComponent', () => {
  const modal = () => document.querySelector('ion-modal')!;
  const rows = () => [...modal().querySelectorAll<HTMLElement>('button[aria-pressed]')];
  const choose = (name: string) => tap(() => rows().find(({ textContent }) => textContent.includes(name)));

  it('selects an option that the user has found by its name', async () => {
    const fixture = TestBed.createComponent(WardFormComponent);
    await fixture.whenStable();
    const [one, several] = fixture.nativeElement.querySelectorAll('button');

    one.click();
    const box = await until(() => {
      const found = modal().querySelector('input');
      expect(found).toBeTruthy();
      return found!;
    });
    typeInto(box, ' LAKE');
    const names = () => rows().map(({ textContent }) => textContent.trim());
    await until(() => expect(names()).toEqual(['Lake View', 'Lake Road']));
    await choose('Lake Road');
    await until(() => expect(one.textContent).toContain('Lake Road'));
    expect(fixture.componentInstance.value().ward?.id).toBe(2);

    await until(() => expect(modal()).toBeNull());
    several.click();
    for (const name of ['పాత', 'Gandhi', 'View', 'Gandhi']) await choose(name);
    await tap(() => modal().querySelector<HTMLElement>('ion-footer ion-button'));
    const ids = () => fixture.componentInstance.value().wards.map(({ id }) => id);
    await until(() => expect(ids()).toEqual([1, 3]));
  });

  it('shows the options in the open list after a successful retry', async () => {
    const wards = new Loadable<Ward[]>([]);
    wards.setData(undefined);
    wards.reload = () => wards.setData([{ id: 7, name: 'Lake View' }]);
    const fixture = TestBed.createComponent(SearchSelectComponent<Ward>);
    const set = (inputs: object) =>
      Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    set({ idKey: 'id', nameKey: 'name', loadable: wards, options: [] });
    await fixture.whenStable();
    fixture.nativeElement.querySelector('button').click();
    await tap(() => modal()?.querySelector<HTMLElement>('app-load-state ion-button'));
    set({ options: wards.value() });
    await choose('Lake View');
    await until(() => expect(fixture.componentInstance.value()?.id).toBe(7));
  });
});
