import { Directive, input } from '@angular/core';

/**
 * Typing stops at the longest text. What is pasted stays whole, unless the field `cuts` it: a part of it would be another
 * text, and nobody would notice.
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

  /** Some keyboards paste as if many letters were typed at once. A word that is being typed comes whole each time. */
  protected makeRoom({ target, data, inputType }: InputEvent) {
    const isPasted = inputType === 'insertFromPaste' || (data?.length ?? 0) > 1;
    if (isPasted && inputType !== 'insertCompositionText' && !this.cuts())
      (target as Element).removeAttribute('maxlength');
  }

  protected limit({ target }: Event) {
    const longest = this.appLongest();
    if (longest) (target as Element).setAttribute('maxlength', `${longest}`);
  }
}
