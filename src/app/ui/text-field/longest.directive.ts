import { Directive, input } from '@angular/core';

/**
 * Limits how many characters can be typed. A pasted text may be longer: if it was cut, the user might not notice what
 * is missing. Set `cuts` to cut it anyway.
 */
@Directive({
  selector: '[appLongest]',
  host: {
    '[attr.maxlength]': 'appLongest()',
    '(beforeinput)': 'makeRoom($event)',
    '(input)': 'limit($event)',
  },
})
export class LongestDirective {
  readonly appLongest = input<number>();
  readonly cuts = input(false);

  /**
   * Lifts the limit while a text is pasted. Some keyboards report a paste as several letters typed at once. They also
   * do so while the user is still composing a word, but then the `inputType` is `insertCompositionText`.
   */
  protected makeRoom({ target, data, inputType }: InputEvent) {
    const isPasted = inputType === 'insertFromPaste' || (data?.length ?? 0) > 1;
    if (isPasted && inputType !== 'insertCompositionText' && !this.cuts())
      (target as Element).removeAttribute('maxlength');
  }

  /** Restores the limit after a paste. */
  protected limit({ target }: Event) {
    const longest = this.appLongest();
    if (longest) (target as Element).setAttribute('maxlength', `${longest}`);
  }
}
