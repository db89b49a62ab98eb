import { Directive, input } from '@angular/core';

/** Limits how many characters can be typed. Pasted texts are cut only with `truncatesPastedText`: users might not notice the loss. */
@Directive({
  selector: '[appMaxLength]',
  host: {
    '[attr.maxlength]': 'appMaxLength()',
    '(beforeinput)': 'allowPasting($event)',
    '(input)': 'restoreLimit($event)',
  },
})
export class MaxLengthDirective {
  readonly appMaxLength = input<number>();
  readonly truncatesPastedText = input(false);

  /** Allows pasted texts of any length. Some keyboards don't report them as pasted. */
  protected allowPasting({ target, data, inputType }: InputEvent) {
    const isPasted = inputType === 'insertFromPaste' || (data?.length ?? 0) > 1;
    // With each typed letter, many phone keyboards send the whole word again. That isn't pasted text.
    if (isPasted && inputType !== 'insertCompositionText' && !this.truncatesPastedText())
      (target as Element).removeAttribute('maxlength');
  }

  protected restoreLimit({ target }: Event) {
    const maxLength = this.appMaxLength();
    if (maxLength) (target as Element).setAttribute('maxlength', `${maxLength}`);
  }
}
