import { TestBed } from '@angular/core/testing';
import { PasswordPairComponent } from './password-pair.component';
import { typeInto } from '@testing/server';

describe('PasswordPairComponent', () => {
  it.each([
    ['as the second field changes', false, ['again:b', 'password:a'], true],
    ['only then', false, ['password:a', 'again:b', 'password:b'], true],
    ['with an emptied second field', false, ['password:a', 'again:a', 'again:'], true],
    ['not with equal ones', false, ['password:a', 'again:a'], false],
    ['live, as either changes', true, ['password:a', 'again:b', 'password:b'], false],
    ['live, not with an empty second field', true, ['password:a', 'again:b', 'again:'], false],
  ])('says that they differ %s', async (_, live, steps, shown) => {
    const fixture = TestBed.createComponent(PasswordPairComponent);
    fixture.componentRef.setInput('live', live);
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const [password, again] = element.querySelectorAll('input');
    for (const step of steps) {
      const [name, text] = step.split(':');
      const box = name === 'again' ? again : password;
      typeInto(box, text);
      await fixture.whenStable();
    }
    expect(element.textContent!.includes('Passwords did not match')).toBe(shown);
    expect(fixture.componentInstance.same()).toBe(password.value === again.value);
  });
});
