import { TestBed } from '@angular/core/testing';
import { TextFieldComponent } from './text-field.component';

const fieldWith = async (inputs: object) => {
  const fixture = TestBed.createComponent(TextFieldComponent);
  for (const [name, value] of Object.entries({ label: 'Number', digits: true, ...inputs }))
    fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const box: HTMLInputElement = fixture.nativeElement.querySelector('input');
  const enter = async (text: string) => {
    box.value = text;
    box.dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  return { fixture, box, enter };
};

it.each([
  ['90000 00011', 10, '9000000011'],
  ['+91 90000 00011', 10, '9000000011'],
  ['09000000011', 10, '9000000011'],
  ['9000000011, 9000000012', 10, '12'],
  ['9191 9191 9191', 12, '919191919191'],
  ['0123', 3, '12'],
])('makes "%s" digits for which there is room', async (pasted, room, taken) => {
  const { fixture, box, enter } = await fieldWith({ maxLength: room, value: '12' });
  await enter(pasted);
  expect([box.value, fixture.componentInstance.value()]).toEqual([taken, taken]);
});

it.each([
  ['+91 90000 12345', '9000012345', ''],
  ['0 90000 12345', '9000012345', ''],
  ['91234 56789', '9123456789', ''],
  ['90000 12345 6', '90000123456', 'Enter a phone number of 10 digits.'],
  ['91000 12345 6', '91000123456', 'Enter a phone number of 10 digits.'],
])('takes %s key by key as the same phone number, or says what is wrong', async (keys, taken, error) => {
  const { fixture, box, enter } = await fieldWith({ maxLength: 10 });
  for (const key of keys) await enter(box.value + key);
  box.dispatchEvent(new Event('blur'));
  await fixture.whenStable();
  expect([box.value, fixture.nativeElement.querySelector('p')?.textContent ?? '']).toEqual([taken, error]);
});
