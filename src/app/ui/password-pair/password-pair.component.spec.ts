import { TestBed } from '@angular/core/testing';
import { PasswordPairComponent } from './password-pair.component';
import { typeInto } from '@testing/server';

describe('PasswordPairComponent', () => {
  it.each([
    ['shown when the second password differs', false, ['again:b', 'password:a'], true],
    ['kept when only the first password is corrected', false, ['password:a', 'again:b', 'password:b'], true],
    ['shown when the second password is emptied', false, ['password:a', 'again:a', 'again:'], true],
    ['hidden when both are equal', false, ['password:a', 'again:a'], false],
    [
      'hidden when the first is corrected, with comparesOnEachChange',
      true,
      ['password:a', 'again:b', 'password:b'],
      false,
    ],
    [
      'hidden when the second is emptied, with comparesOnEachChange',
      true,
      ['password:a', 'again:b', 'again:'],
      false,
    ],
  ])('the mismatch error is %s', async (_, comparesOnEachChange, steps, isMismatchShown) => {
    const fixture = TestBed.createComponent(PasswordPairComponent);
    fixture.componentRef.setInput('comparesOnEachChange', comparesOnEachChange);
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const [password, again] = element.querySelectorAll('input');
    for (const step of steps) {
      const [name, text] = step.split(':');
      const box = name === 'again' ? again : password;
      typeInto(box, text);
      await fixture.whenStable();
    }
    expect(element.textContent!.includes('Passwords did not match')).toBe(isMismatchShown);
    expect(fixture.componentInstance.checkMatch()).toBe(password.value === again.value);
  });
});
