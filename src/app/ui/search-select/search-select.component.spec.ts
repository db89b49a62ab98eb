import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormField, form } from '@angular/forms/signals';
import { settle } from '../../../testing/server';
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

describe('SearchSelect', () => {
  const modal = () => document.querySelector('ion-modal')!;
  const rows = () => [...modal().querySelectorAll<HTMLElement>('button[aria-pressed]')];
  const tap = async (row: string) => {
    const found = () => rows().find(({ textContent }) => textContent.includes(row));
    (await vi.waitUntil(found)).click();
    await settle(50);
  };

  it('finds one option by its name, and several', async () => {
    const fixture = TestBed.createComponent(WardFormComponent);
    await fixture.whenStable();
    const [one, several] = fixture.nativeElement.querySelectorAll('button');

    one.click();
    await settle(300);
    const search = modal().querySelector('ion-searchbar')!;
    search.dispatchEvent(new CustomEvent('ionInput', { detail: { value: ' LAKE' } }));
    const names = () => rows().map(({ textContent }) => textContent.trim());
    await vi.waitFor(() => expect(names()).toEqual(['Lake View', 'Lake Road']));
    await tap('Lake Road');
    expect(fixture.componentInstance.value().ward?.id).toBe(2);
    expect(one.textContent).toContain('Lake Road');

    await settle(300);
    several.click();
    await settle(300);
    for (const name of ['పాత', 'Gandhi', 'View', 'Gandhi']) await tap(name);
    modal().querySelector<HTMLElement>('ion-footer ion-button')!.click();
    await settle(50);
    expect(fixture.componentInstance.value().wards.map(({ id }) => id)).toEqual([1, 3]);
  });
});
