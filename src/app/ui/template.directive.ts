import {
  Directive,
  OnChanges,
  SimpleChanges,
  TemplateRef,
  ViewContainerRef,
  inject,
  input,
} from '@angular/core';

/**
 * Renders an `<ng-template>` with a value: `<ng-container [appTemplate]="row" [appTemplateOf]="ticket" />`. Use it
 * instead of `ngTemplateOutlet`, which would make the initial bundle larger.
 */
@Directive({ selector: '[appTemplate]' })
export class TemplateDirective<T> implements OnChanges {
  private readonly viewContainer = inject(ViewContainerRef);

  readonly appTemplate = input.required<TemplateRef<{ $implicit: T }>>();
  readonly appTemplateOf = input<T>();

  ngOnChanges({ appTemplate }: SimpleChanges) {
    if (!appTemplate) return;
    const value = this.appTemplateOf;
    this.viewContainer.clear();
    this.viewContainer.createEmbeddedView(this.appTemplate(), {
      get $implicit() {
        return value() as T;
      },
    });
  }
}
