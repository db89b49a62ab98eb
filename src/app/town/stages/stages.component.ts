import {
  Component,
  ElementRef,
  TemplateRef,
  afterRenderEffect,
  contentChild,
  input,
  model,
  output,
  viewChildren,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import checkmark from '@icons/checkmark.svg';
import chevronDown from '@icons/chevron-down.svg';
import { isFocusLost } from '@app/providers/focus';
import { BLOCKS } from '@app/ui/blocks';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { Photos } from '../photos/photos';
import { Stage } from './stages';

addIcons({ checkmark, chevronDown });

/**
 * The stages of a task. One of them is expanded, with its photos, a comment and "Save". To show more in the expanded
 * stage, project a template: `<ng-template let-stage>…</ng-template>`.
 */
@Component({
  selector: 'app-stages',
  imports: [BLOCKS, PhotoFieldComponent],
  templateUrl: './stages.component.html',
  styleUrl: './stages.component.css',
})
export class StagesComponent<S extends Stage> {
  readonly stages = input.required<readonly S[]>();
  /** Index of the expanded stage; -1 if all are collapsed. */
  readonly current = model.required<number>();
  /** Photos of the expanded stage. */
  readonly photos = input.required<Photos>();
  readonly comment = model<string>();
  readonly save = output();

  protected readonly more = contentChild<TemplateRef<{ $implicit: S }>>(TemplateRef);
  private readonly items = viewChildren<ElementRef<HTMLElement>>('item');

  constructor() {
    // Scroll the expanded stage into view as it grows. Otherwise new photos would push its "Save" off the screen.
    const resizes = new ResizeObserver(([{ target }]) => target.scrollIntoView({ block: 'nearest' }));
    let previous: HTMLElement | undefined;
    afterRenderEffect((onCleanup) => {
      const expanded = this.items()[this.current()]?.nativeElement;
      if (expanded) resizes.observe(expanded);
      // The previous stage has closed, and with it the focused "Save" button: move the focus to the new stage.
      if (previous && expanded !== previous && isFocusLost()) expanded?.querySelector('button')?.focus();
      previous = expanded;
      onCleanup(() => resizes.disconnect());
    });
  }
}
