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
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { Photos } from '../photos/photos';
import { Stage } from './stages';

addIcons({ checkmark, chevronDown });

/** The stages of a task. To show more in the expanded stage, project `<ng-template let-stage>…</ng-template>`. */
@Component({
  selector: 'app-stages',
  imports: [UI_COMPONENTS, PhotoFieldComponent],
  templateUrl: './stages.component.html',
  styleUrl: './stages.component.css',
})
export class StagesComponent<S extends Stage> {
  readonly stages = input.required<readonly S[]>();
  /** Index of the expanded stage; -1 if all are collapsed. */
  readonly expandedIndex = model.required<number>();
  /** Photos of the expanded stage. */
  readonly photos = input.required<Photos>();
  readonly comment = model<string>();
  readonly save = output();

  protected readonly stageTemplate = contentChild<TemplateRef<{ $implicit: S }>>(TemplateRef);
  private readonly stageElements = viewChildren<ElementRef<HTMLElement>>('item');

  constructor() {
    // Keep "Save" in view when new photos make the expanded stage grow.
    const resizes = new ResizeObserver(([{ target }]) => target.scrollIntoView({ block: 'nearest' }));
    let previous: HTMLElement | undefined;
    afterRenderEffect((onCleanup) => {
      const expanded = this.stageElements()[this.expandedIndex()]?.nativeElement;
      if (expanded) resizes.observe(expanded);
      // If the focused "Save" has disappeared with its stage, focus the new stage.
      if (previous && expanded !== previous && isFocusLost()) expanded?.querySelector('button')?.focus();
      previous = expanded;
      onCleanup(() => resizes.disconnect());
    });
  }
}
