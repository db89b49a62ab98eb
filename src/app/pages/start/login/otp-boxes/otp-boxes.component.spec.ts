import { TestBed } from '@angular/core/testing';
import { userEvent } from 'vitest/browser';
import { OtpBoxesComponent } from './otp-boxes.component';
import { typeInto } from '@testing/server';

describe('OtpBoxesComponent', () => {
  it.each([
    ['digits only', '1204', '1204', 3],
    ['Backspace', '123{Backspace}{Backspace}', '12', 1],
    ['a replaced digit', '12{Backspace}9', '19', 2],
    ['letters', 'a1b2', '12', 2],
  ])('contains the code "$2" after typing "$1" ($0)', async (_, keys, code, focused) => {
    const fixture = TestBed.createComponent(OtpBoxesComponent);
    await fixture.whenStable();
    await userEvent.keyboard(keys);
    await fixture.whenStable();
    const boxes = [...fixture.nativeElement.querySelectorAll('input')];
    expect(fixture.componentInstance.value()).toBe(code);
    expect(boxes.indexOf(document.activeElement)).toBe(focused);
  });

  it.each([0, 1])('replaces all digits when a code is pasted into box %i', async (box) => {
    const fixture = TestBed.createComponent(OtpBoxesComponent);
    fixture.componentInstance.value.set('1111');
    await fixture.whenStable();
    const boxes: HTMLInputElement[] = [...fixture.nativeElement.querySelectorAll('input')];
    typeInto(boxes[box], '5172');
    await fixture.whenStable();
    expect(boxes.map(({ value }) => value).join('')).toBe('5172');
  });
});
