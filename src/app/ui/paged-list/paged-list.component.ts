import {
  Component,
  Directive,
  TemplateRef,
  ViewContainerRef,
  computed,
  inject,
  input,
  inputBinding,
} from '@angular/core';
import { TemplateDirective } from '../template.directive';

interface Row<T> {
  $implicit: T;
}

const PAGE = 20;

/** Rows in pages; each page is built when it comes near the screen. */
@Component({
  selector: 'app-paged-list',
  imports: [TemplateDirective],
  template: `
    @for (page of pages(); track $index) {
      @defer (on viewport(near)) {
        @for (row of page; track $index) {
          <ng-container [appTemplate]="template()" [appTemplateOf]="row" />
        }
      } @placeholder {
        <div [style.height.px]="page.length * height()"><i #near></i></div>
      }
    }
  `,
  // What is watched begins above the page, so that the page is there before it comes into view.
  styles: `
    :host {
      display: block;
    }
    div {
      position: relative;
    }
    i {
      position: absolute;
      inset: -1000px 0 0;
      pointer-events: none;
    }
  `,
})
export class PagedListComponent<T> {
  readonly rows = input.required<readonly T[]>();
  readonly template = input.required<TemplateRef<Row<T>>>();
  readonly height = input(120);

  protected readonly pages = computed(() => {
    const rows = this.rows();
    return Array.from({ length: Math.ceil(rows.length / PAGE) }, (_, i) =>
      rows.slice(i * PAGE, (i + 1) * PAGE),
    );
  });
}

/**
 * `@for` for lists of any length: `<app-ticket *appPaged="let ticket of tickets()" [ticket]="ticket" />`.
 * Lists may stand in one another's sections. `height` is about how high a row is.
 */
@Directive({ selector: '[appPaged]' })
export class PagedDirective<T> {
  readonly appPagedOf = input.required<readonly T[]>();
  readonly appPagedHeight = input(120);

  constructor() {
    const template = inject<TemplateRef<Row<T>>>(TemplateRef);
    inject(ViewContainerRef).createComponent(PagedListComponent<T>, {
      bindings: [
        inputBinding('rows', this.appPagedOf),
        inputBinding('height', this.appPagedHeight),
        inputBinding('template', () => template),
      ],
    });
  }

  static ngTemplateContextGuard<T>(_: PagedDirective<T>, _context: unknown): _context is Row<T> {
    return true;
  }
}
