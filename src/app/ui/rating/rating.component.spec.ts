import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonRatingComponent } from './rating.component';

@Component({
  selector: 'app-form',
  imports: [IonRatingComponent, ReactiveFormsModule],
  template: `<app-rating
    label="Stars"
    [formControl]="stars"
    [placeholderRate]="3"
    [readonly]="fixed()"
    [resettable]="resets()"
  />`,
  // Keeps the mouse pointer off the stars: it would fill them.
  styles: ':host { display: block; padding: 99px }',
})
class FormComponent {
  readonly stars = new FormControl<number | null>(4);
  readonly fixed = signal(false);
  readonly resets = signal(false);
}

describe('IonRatingComponent', () => {
  let form: ComponentFixture<FormComponent>;
  const buttons = (): HTMLButtonElement[] => [...form.nativeElement.querySelectorAll('button')];
  const lit = () => buttons().filter(({ classList }) => classList.contains('filled')).length;
  const rated = async () => {
    await form.whenStable();
    return [form.componentInstance.stars.value, lit()];
  };

  beforeEach(() => {
    form = TestBed.createComponent(FormComponent);
    form.nativeElement.style.cssText = 'display: block; padding: 100px';
    form.autoDetectChanges();
  });

  it('updates the form value when a star is tapped or an arrow key is pressed', async () => {
    expect(await rated()).toEqual([4, 4]);
    buttons()[1].click();
    expect(await rated()).toEqual([2, 2]);
    const press = (key: string) =>
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
    buttons()[1].focus();
    press('ArrowRight');
    press('ArrowRight');
    expect(await rated()).toEqual([4, 4]);
    for (const key of Array(5).fill('ArrowLeft')) press(key);
    expect(await rated()).toEqual([1, 1]);
    form.componentInstance.stars.setValue(5);
    expect(await rated()).toEqual([5, 5]);
  });

  it('stores a rating when a placeholder star is tapped', async () => {
    form.componentInstance.stars.setValue(null);
    expect(await rated()).toEqual([null, 3]);
    buttons()[2].click();
    expect(await rated()).toEqual([3, 3]);
  });

  it('removes a resettable rating after a second tap on the same star', async () => {
    buttons()[3].click();
    expect(await rated()).toEqual([4, 4]);
    form.componentInstance.resets.set(true);
    await form.whenStable();
    buttons()[3].click();
    expect(await rated()).toEqual([0, 3]);
  });

  it.each(['read-only', 'disabled'])('ignores taps when it is %s', async (how) => {
    if (how === 'read-only') form.componentInstance.fixed.set(true);
    else form.componentInstance.stars.disable();
    await form.whenStable();
    buttons()[0].click();
    expect(await rated()).toEqual([4, 4]);
  });
});
