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
 * Shows a template in place, with one value for its `let-…`. The framework's own outlet would bring every
 * pipe and number format into the first load.
 */
@Directive({ selector: '[appTemplate]' })
export class TemplateDirective<T> implements OnChanges {
  private readonly views = inject(ViewContainerRef);

  readonly appTemplate = input.required<TemplateRef<{ $implicit: T }>>();
  readonly appTemplateOf = input<T>();

  ngOnChanges({ appTemplate }: SimpleChanges) {
    if (!appTemplate) return;
    const value = this.appTemplateOf;
    this.views.clear();
    this.views.createEmbeddedView(this.appTemplate(), {
      get $implicit() {
        return value() as T;
      },
    });
  }
}
