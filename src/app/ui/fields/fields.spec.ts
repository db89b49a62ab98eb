import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Loadable } from '@app/providers/loadable';
import { Field, Option, Values, errorOf, toLabelRows, withCurrentOptions } from './fields';
import { FieldsComponent } from './fields.component';
import { createListedOptionValidator } from './listed-option-validator';
import { typeInto } from '@testing/server';

const LAMP: Field[] = [
  { key: 'nu', label: 'Number', required: 'Enter Number' },
  { key: 'wtg', label: 'Wattage', kind: 'number' },
  { key: 'pstn', label: 'Position', kind: 'choice', required: 'Select Position' },
  { key: 'wrkng', label: 'Working', kind: 'yes/no', required: 'Select Working' },
  {
    key: 'why',
    label: 'Fault',
    kind: 'lines',
    required: 'Enter Fault',
    isVisible: ({ wrkng }) => wrkng === 2,
  },
];
const CHOICES = { pstn: [{ id: 3, name: 'Median' }] };
const LISTED = { options: CHOICES.pstn };
const DAYS = { earliest: '2026-12-24', latest: '2027-01-05' };

@Component({
  selector: 'app-lamp',
  imports: [FieldsComponent],
  template: `
    <app-fields #fields [fields]="lamp" [optionsByKey]="choices" [(values)]="typed" />
    <button id="send" (click)="complete.set(fields.complete())">Send</button>
  `,
})
class LampComponent {
  readonly lamp = LAMP;
  readonly choices = CHOICES;
  readonly typed = signal<Values>({});
  readonly complete = signal<Values | undefined>(undefined);
}

describe('form fields', () => {
  it('show an error for each missing value after the first tap on "Send"', async () => {
    const fixture = TestBed.createComponent(LampComponent);
    const { typed, complete } = fixture.componentInstance;
    const element: HTMLElement = fixture.nativeElement;
    const missing = () => [...element.querySelectorAll('.app-error')].map((it) => it.textContent);
    const send = async () => {
      element.querySelector<HTMLElement>('#send')!.click();
      await fixture.whenStable();
    };
    await fixture.whenStable();
    const box = element.querySelector('input')!;
    box.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
    expect(missing()).toEqual([]);

    await send();
    expect([complete(), missing()]).toEqual([
      undefined,
      ['Enter Number', 'Select Position', 'Select Working'],
    ]);
    expect(document.activeElement).toBe(box);

    typed.set({ nu: 'SL-1', pstn: '3', wrkng: 2, rd_id: 7, why: ' ' });
    await fixture.whenStable();
    expect(missing()).toEqual([]);
    await send();
    expect([complete(), missing()]).toEqual([undefined, ['Enter Fault']]);

    typed.update((lamp) => ({ ...lamp, why: 'Dark', wrkng: 1 }));
    await fixture.whenStable();
    await send();
    expect(complete()).toEqual({ nu: 'SL-1', pstn: '3', wrkng: 1, rd_id: 7 });

    typed.set({});
    await fixture.whenStable();
    expect([box.value, missing()]).toEqual(['', []]);
  });

  it.each<[what: string, Partial<Field>, typed: string, fault?: string]>([
    ['accepts 0.7 as a number', { kind: 'number' }, '0.7'],
    ['accepts .5 as a number', { kind: 'number' }, '.5'],
    ['rejects 2x40 as a number', { kind: 'number' }, '2x40', 'Enter a number.'],
    ['rejects 1.2.3 as a number', { kind: 'number' }, '1.2.3', 'Enter a number.'],
    ['rejects a negative number', { kind: 'number' }, '-1.5', 'Enter 0 or more.'],
    ['accepts a negative number when `min` is -Infinity', { kind: 'number', min: -Infinity }, '-1.5'],
    [
      'returns the outOfRangeMessage when a number exceeds `max`',
      { kind: 'number', max: 14, outOfRangeMessage: 'pH goes from 0 to 14' },
      '14.1',
      'pH goes from 0 to 14',
    ],
    [
      'rejects the ambiguous number 1,250',
      { kind: 'number' },
      '1,250',
      '1250 or 1.25? Type it without a comma.',
    ],
    [
      'rejects a number above the default maximum',
      { kind: 'number' },
      '9000000177',
      'Enter 999999999 or less.',
    ],
    [
      'rejects a number above the default maximum when `min` has an outOfRangeMessage',
      { kind: 'number', min: 1, outOfRangeMessage: 'Enter the area' },
      '9000000177',
      'Enter 999999999 or less.',
    ],
    ['accepts any number when `max` is Infinity', { kind: 'number', max: Infinity }, '9000000177'],
    ['accepts 12 as a count', { kind: 'count' }, '12'],
    ['rejects 3.5 as a count', { kind: 'count' }, '3.5', 'Enter a whole number.'],
    ['accepts any text in a text field', {}, '2x40'],
    ['accepts a selected option that is in the list', { kind: 'choice', ...LISTED }, '3'],
    [
      'rejects a selected option that is missing from the list',
      { kind: 'choice', ...LISTED },
      '4',
      'This is no longer in the list. Choose again.',
    ],
    [
      'returns the `required` message when the selected option is missing from the list',
      { kind: 'choice', ...LISTED, required: 'Select Position' },
      '4',
      'Select Position',
    ],
    [
      'returns the `required` message when the list of options is empty',
      { kind: 'choice', options: [], required: 'Select Position' },
      '4',
      'Select Position',
    ],
    ['accepts an optional choice when the list of options is empty', { kind: 'choice', options: [] }, '4'],
    ['accepts any choice when there is no list of options', { kind: 'choice' }, '4'],
    [
      'rejects a day before `earliest`',
      { kind: 'date', ...DAYS },
      '2026-12-23',
      'Choose a day from 24/12/2026 to 5/1/2027.',
    ],
    [
      'rejects a day after `latest`',
      { kind: 'date', ...DAYS },
      '2027-01-06',
      'Choose a day from 24/12/2026 to 5/1/2027.',
    ],
    ['accepts the day that is `latest`', { kind: 'date', ...DAYS }, '2027-01-05'],
  ])('errorOf() %s', (_, field, typed, fault) => {
    expect(errorOf({ key: '', label: '', ...field }, typed)).toBe(fault);
  });

  it('accept an invalid stored value that the user has not changed', async () => {
    const fixture = TestBed.createComponent(FieldsComponent);
    fixture.componentRef.setInput('fields', [
      { key: 'wtg', label: 'Wattage', kind: 'number' },
      { key: 'nm', label: 'Name', maxLength: 4 },
    ]);
    const stored = { wtg: '2x40', nm: 'Longer' };
    fixture.componentRef.setInput('values', stored);
    fixture.componentRef.setInput('storedValues', stored);
    await fixture.whenStable();
    expect(fixture.componentInstance.complete()).toEqual(stored);
    const box = fixture.nativeElement.querySelector('input') as HTMLInputElement;
    const type = (text: string) => {
      typeInto(box, text);
    };
    type('2x4');
    expect(fixture.componentInstance.complete()).toBeUndefined();
    type('0,7');
    expect(box.value).toBe('0,7');
    expect(fixture.componentInstance.complete()).toEqual({ ...stored, wtg: '0.7' });
  });

  it('report a selected option that is missing from the loaded list', async () => {
    const fixture = TestBed.createComponent(FieldsComponent);
    const list = new Loadable<unknown>([]);
    const complete = async (inputs: object) => {
      Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
      await fixture.whenStable();
      return fixture.componentInstance.complete();
    };
    const values = { pstn: 4 };
    expect(await complete({ fields: [LAMP[2]], loadableOf: () => list, values })).toEqual(values);
    list.setData(CHOICES.pstn);
    expect(await complete({ optionsByKey: CHOICES })).toBeUndefined();
    await fixture.whenStable();
    expect(fixture.nativeElement.querySelector('.app-error').textContent).toBe('Select Position');
    expect(await complete({ storedValues: values })).toEqual(values);
    // If the list can't be reloaded, any choice is accepted.
    list.setData(undefined);
    expect(await complete({ storedValues: {} })).toEqual(values);
  });

  it('createListedOptionValidator() returns an error when the selected option is missing from the loaded list', () => {
    const list = new Loadable<readonly Option[]>([]);
    const errorOf = (chosen: unknown) =>
      createListedOptionValidator(list, () => 7)({ value: () => chosen })?.message;
    expect(errorOf(4)).toBeUndefined();
    list.setData(CHOICES.pstn);
    const gone = 'This is no longer in the list. Choose again.';
    expect(['', 3, 4, 7].map(errorOf)).toEqual([undefined, undefined, gone, undefined]);
  });

  it('withCurrentOptions() adds the option of the record when the list lacks it', () => {
    const names = (id: number | string) =>
      withCurrentOptions(CHOICES, { pstn: { id, name: 'Roof' } })['pstn'].map((it) => it.name);
    expect([names('3'), names(9)]).toEqual([['Median'], ['Median', 'Roof']]);
  });

  it('toLabelRows() returns the names of the selected options', () => {
    expect(toLabelRows(LAMP, { nu: 'SL-1', wtg: 40, pstn: '3', wrkng: 1, why: 'x' }, CHOICES)).toEqual([
      ['Number', 'SL-1'],
      ['Wattage', 40],
      ['Position', 'Median'],
      ['Working', 'Yes'],
    ]);
    expect(toLabelRows(LAMP.slice(1, 4), { wtg: 0, pstn: '0', wrkng: 0 }, CHOICES)).toEqual([
      ['Wattage', 0],
      ['Position', undefined],
      ['Working', undefined],
    ]);
  });
});
