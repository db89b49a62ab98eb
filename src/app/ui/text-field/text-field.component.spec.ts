import { TestBed } from '@angular/core/testing';
import { TextFieldComponent } from './text-field.component';

it.each([
  ['90000 00011', 10, '9000000011'],
  ['+91 90000 00011', 10, '9000000011'],
  ['09000000011', 10, '9000000011'],
  ['9000000011, 9000000012', 10, '12'],
  ['9191 9191 9191', 12, '919191919191'],
  ['0123', 3, '12'],
])('makes "%s" digits for which there is room', async (pasted, room, taken) => {
  const fixture = TestBed.createComponent(TextFieldComponent);
  for (const [name, value] of Object.entries({ label: 'Number', digits: true, maxLength: room, value: '12' }))
    fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const box: HTMLInputElement = fixture.nativeElement.querySelector('input');
  box.value = pasted;
  box.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect([box.value, fixture.componentInstance.value()]).toEqual([taken, taken]);
});
