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
   * Lifts the limit while a text is pasted. Some keyboards report a paste as typing, but with several letters at once.
   * With the type `insertCompositionText`, several letters are a word that the user is typing: the limit stays.
   */
  protected makeRoom({ target, data, inputType }: InputEvent) {
    const isPasted = inputType === 'insertFromPaste' || (data?.length ?? 0) > 1;
    if (isPasted && inputType !== 'insertCompositionText' && !this.cuts())
      (target as Element).removeAttribute('maxlength');
  }

  /** Restores the limit, which `makeRoom()` has lifted for a pasted text. */
  protected limit({ target }: Event) {
    const longest = this.appLongest();
    if (longest) (target as Element).setAttribute('maxlength', `${longest}`);
  }
}
