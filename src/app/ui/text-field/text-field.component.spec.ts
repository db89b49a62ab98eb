import { TestBed } from '@angular/core/testing';
import { TextFieldComponent } from './text-field.component';
import { typeInto } from '@testing/server';

const fieldWith = async (inputs: object) => {
  const fixture = TestBed.createComponent(TextFieldComponent);
  for (const [name, value] of Object.entries({ label: 'Number', ...inputs }))
    fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const box: HTMLInputElement = fixture.nativeElement.querySelector('input');
  const enter = async (text: string) => {
    typeInto(box, text);
    await fixture.whenStable();
  };
  return { fixture, box, enter };
};

it('TextFieldComponent rejects input with too many digits', async () => {
  const { fixture, box, enter } = await fieldWith({ inputKind: 'digits', maxLength: 4, value: '12' });
  for (const [typed, taken] of [
    ['12 345', '12'],
    ['12 34', '1234'],
  ]) {
    await enter(typed);
    expect([box.value, fixture.componentInstance.value()]).toEqual([taken, taken]);
  }
});

it.each([
  ['phone', '+91 90000 12345', '9000012345'],
  ['phone', '0 90000 12345', '9000012345'],
  ['phone', '90000 12345 6', '90000 12345 6'],
  ['count', '1,20,000', '120000'],
])(
  'TextFieldComponent shows the %s "%s" as typed until the field loses the focus',
  async (inputKind, keys, read) => {
    const { fixture, box, enter } = await fieldWith({ inputKind });
    for (const key of keys) await enter(box.value + key);
    expect([box.value, fixture.componentInstance.value()]).toEqual([keys, read]);
    box.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
    expect(box.value).toBe(read);
  },
);

it.each([
  ['cuts typed text', [...'Lake View'], {}, 'Lake'],
  ['keeps pasted text', ['Lake View'], {}, 'Lake View'],
  ['with truncatesPastedText cuts pasted text', ['Lake View'], { truncatesPastedText: true }, 'Lake'],
])('TextFieldComponent %s that is longer than the maximum length', async (_, parts, inputs, expected) => {
  const { fixture, box } = await fieldWith({ maxLength: 4, ...inputs });
  box.focus();
  for (const data of parts) {
    box.dispatchEvent(new InputEvent('beforeinput', { data, inputType: 'insertText' }));
    document.execCommand('insertText', false, data);
  }
  await fixture.whenStable();
  expect(fixture.componentInstance.value()).toBe(expected);
});
