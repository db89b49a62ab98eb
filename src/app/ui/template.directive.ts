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
 * Renders a template here and passes it one value, which the template reads with `let-…`. The framework's own directive
 * would add every pipe and number format to the initial bundle.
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
