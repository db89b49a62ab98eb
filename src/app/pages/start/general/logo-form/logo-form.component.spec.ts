import { TestBed } from '@angular/core/testing';
import { LogoFormComponent } from './logo-form.component';
import { typeInto } from '@testing/server';

describe('LogoFormComponent', () => {
  it('shows errors for empty fields only after the first submit', async () => {
    const fixture = TestBed.createComponent(LogoFormComponent);
    fixture.componentRef.setInput('submitLabel', 'Create');
    fixture.componentRef.setInput('fields', [
      { key: 'Username', label: 'Username', required: 'Username is required' },
      { key: 'Password', label: 'Password', kind: 'password', required: 'Password is required' },
    ]);
    const filled: unknown[] = [];
    fixture.componentInstance.submitted.subscribe((texts) => filled.push(texts));
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const press = async () => {
      element.querySelector('form')!.dispatchEvent(new Event('submit'));
      await fixture.whenStable();
    };
    const type = async (box: HTMLInputElement, text: string) => {
      typeInto(box, text);
      await fixture.whenStable();
    };
    const missing = () => [...element.querySelectorAll('.app-error')].map((it) => it.textContent);
    const [username, password] = element.querySelectorAll('input');

    expect(missing()).toEqual([]);
    await press();
    expect(missing()).toEqual(['Username is required', 'Password is required']);
    await type(username, ' ');
    expect(missing()).toEqual(['Username is required', 'Password is required']);
    await type(username, 'Ravi');
    expect(missing()).toEqual(['Password is required']);
    await press();
    expect(filled).toEqual([]);

    await type(password, 'x');
    await press();
    expect(filled).toEqual([{ Username: 'Ravi', Password: 'x' }]);
    expect([missing(), username.value, password.value]).toEqual([[], '', '']);
  });
});
