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
 * Work that is done step by step. One stage is unfolded, with its photos, a comment and "Save"; what else is
 * known of it or asked for stands in a template: `<ng-template let-stage>…</ng-template>`.
 */
@Component({
  selector: 'app-stages',
  imports: [BLOCKS, PhotoFieldComponent],
  templateUrl: './stages.component.html',
  styleUrl: './stages.component.css',
})
export class StagesComponent<S extends Stage> {
  readonly stages = input.required<readonly S[]>();
  /** The index of the unfolded one. */
  readonly current = model.required<number>();
  /** Of the unfolded one. */
  readonly photos = input.required<Photos>();
  readonly comment = model<string>();
  readonly save = output();

  protected readonly more = contentChild<TemplateRef<{ $implicit: S }>>(TemplateRef);
  private readonly items = viewChildren<ElementRef<HTMLElement>>('item');

  constructor() {
    // The stage's "Save" stays in sight, also when photos come in.
    const sized = new ResizeObserver(([{ target }]) => target.scrollIntoView({ block: 'nearest' }));
    let before: HTMLElement | undefined;
    afterRenderEffect((onCleanup) => {
      const unfolded = this.items()[this.current()]?.nativeElement;
      if (unfolded) sized.observe(unfolded);
      // The "Save" of the one before is gone.
      if (before && unfolded !== before && isFocusLost()) unfolded?.querySelector('button')?.focus();
      before = unfolded;
      onCleanup(() => sized.disconnect());
    });
  }
}
