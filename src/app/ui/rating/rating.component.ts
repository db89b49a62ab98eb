import {
  Component,
  ElementRef,
  OnChanges,
  SimpleChanges,
  booleanAttribute,
  forwardRef,
  input,
  model,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import star from '@icons/star.svg';
import starOutline from '@icons/star-outline.svg';

addIcons({ star, starOutline });

const STEP_BY_KEY: Record<string, number> = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 };

/** A rating of one to five stars: `<app-rating label="…" [(rate)]="stars" />`, or as a form control. */
@Component({
  selector: 'app-rating',
  imports: [IonIcon],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => IonRatingComponent), multi: true }],
  host: {
    role: 'radiogroup',
    '[attr.aria-label]': 'label()',
    '[attr.aria-disabled]': 'disabled() || readonly()',
    '[class.disabled]': 'disabled()',
    '(pointerleave)': 'onMouseLeave()',
    '(focusout)': 'onBlur()',
  },
  template: `
    @for (k of stars; track k) {
      <button
        #button
        type="button"
        role="radio"
        [attr.aria-label]="k === 1 ? '1 star' : k + ' stars'"
        [attr.aria-checked]="rate() === k"
        [tabindex]="k === (rate() || 1) ? 0 : -1"
        [disabled]="disabled() || readonly()"
        [class.filled]="k <= (hoverRate() || rate() || placeholderRate())"
        (click)="onClick(k)"
        (keydown)="onKey($event)"
        (pointerenter)="$event.pointerType === 'mouse' && onMouseEnter(k)"
      >
        <ion-icon
          aria-hidden="true"
          [name]="k <= (hoverRate() || rate() || placeholderRate()) ? 'star' : 'star-outline'"
          [size]="size()"
        />
      </button>
    }
  `,
  styles: `
    :host {
      --star-color: grey;
      --star-color-filled: #c76a00;
      display: flex;
      max-width: 320px;
    }
    button {
      flex: 1;
      min-height: 48px;
      font-size: 2rem;
      line-height: 1;
      color: var(--star-color);
      text-align: center;
    }
    .filled {
      color: var(--star-color-filled);
    }
    :host(.disabled) button {
      opacity: 0.4;
    }
  `,
})
export class IonRatingComponent implements ControlValueAccessor, OnChanges {
  readonly label = input.required<string>();
  readonly rate = model<number | null>();
  /** Number of stars that look filled before there is a rating. */
  readonly placeholderRate = input(0);
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Whether a second tap on a star removes the rating. */
  readonly resettable = input(false, { transform: booleanAttribute });
  readonly size = input<string>();
  readonly hover = output<number>();
  readonly leave = output<number | undefined>();

  protected readonly stars = [1, 2, 3, 4, 5];
  protected readonly hoverRate = signal<number | undefined>(undefined);
  protected readonly disabled = signal(false);
  private readonly buttons = viewChildren<ElementRef<HTMLButtonElement>>('button');
  private onChange?: (rate: number | null | undefined) => void;
  private onTouched?: () => void;

  ngOnChanges({ rate }: SimpleChanges) {
    if (rate) this.update(this.rate());
  }

  writeValue(value: number | null) {
    this.update(value, false);
  }

  registerOnChange(change: typeof this.onChange) {
    this.onChange = change;
  }

  registerOnTouched(touched: typeof this.onTouched) {
    this.onTouched = touched;
  }

  setDisabledState(disabled: boolean) {
    this.disabled.set(disabled);
  }

  protected onClick(k: number) {
    this.update(this.resettable() && this.rate() === k ? 0 : k);
  }

  protected onKey(event: KeyboardEvent) {
    const step = STEP_BY_KEY[event.key];
    if (!step) return;
    event.preventDefault();
    const k = Math.min(5, Math.max(1, (this.rate() || this.placeholderRate()) + step));
    this.update(k);
    this.buttons()[k - 1].nativeElement.focus();
  }

  protected onMouseEnter(k: number) {
    if (!this.disabled() && !this.readonly()) this.hoverRate.set(k);
    this.hover.emit(k);
  }

  protected onMouseLeave() {
    this.leave.emit(this.hoverRate());
    this.hoverRate.set(undefined);
  }

  protected onBlur() {
    this.onTouched?.();
  }

  private update(value: number | null | undefined, tellForm = true) {
    if (!this.readonly() && !this.disabled() && value !== this.rate()) this.rate.set(value);
    if (!tellForm) return;
    this.onChange?.(this.rate());
    this.onTouched?.();
  }
}
