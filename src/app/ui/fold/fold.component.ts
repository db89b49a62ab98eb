import {
  Component,
  ElementRef,
  Injector,
  TemplateRef,
  afterNextRender,
  contentChild,
  inject,
  model,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import chevronDown from '@icons/chevron-down.svg';
import { TemplateDirective } from '../template.directive';

addIcons({ chevronDown });

/** A collapsible section: `<app-fold [(open)]="open">Heading <ng-template #part>…</ng-template></app-fold>`. */
@Component({
  selector: 'app-fold',
  // `app-opened` ignores a quick second tap: another button may be under the finger by then.
  host: { class: 'app-opened' },
  imports: [IonIcon, TemplateDirective],
  template: `
    <div #start></div>
    <button type="button" [attr.aria-expanded]="open()" (click)="toggle()">
      <span><ng-content /></span>
      <ion-icon name="chevron-down" aria-hidden="true" />
    </button>
    @if (open() && contentTemplate(); as content) {
      <ng-container [appTemplate]="content" />
    }
  `,
  styles: `
    :host {
      display: block;
      border-top: 1px solid var(--app-line);
      background: var(--app-paper);
    }
    :host(:last-of-type) {
      border-bottom: 1px solid var(--app-line);
    }
    button {
      position: sticky;
      top: 0;
      /* Radio buttons and checkboxes must scroll behind the heading. */
      z-index: 3;
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      width: 100%;
      min-height: 56px;
      padding: 8px 16px;
      font-weight: 700;
      background: var(--app-paper);
    }
    ion-icon {
      flex: none;
    }
    [aria-expanded='true'] ion-icon {
      transform: rotate(180deg);
    }
  `,
})
export class FoldComponent {
  readonly open = model(false);
  protected readonly contentTemplate = contentChild('part', { read: TemplateRef });
  private readonly startElement = viewChild.required<ElementRef<HTMLElement>>('start');
  private readonly injector = inject(Injector);

  protected toggle() {
    this.open.set(!this.open());
    const showHeading = () => this.startElement().nativeElement.scrollIntoView({ block: 'nearest' });
    afterNextRender({ read: showHeading }, { injector: this.injector });
  }
}
