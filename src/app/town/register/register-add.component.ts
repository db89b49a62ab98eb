import { Component, computed, input } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { SavableForm, RecordForm } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerSelection } from '../svm-choice/owner-selection';
import { SvmChoiceComponent } from '../svm-choice/svm-choice.component';
import { Register, TAKE_PHOTO_LABEL, recordListOf } from './register';

/** The screen with the form for a new entry of a `Register`. */
@Component({
  selector: 'app-register-add',
  imports: [UI_COMPONENTS, RecordFormComponent, SvmChoiceComponent],
  template: `
    @if (ownerSelection.owner().svm_id) {
      <app-record-form [back]="back()" [form]="formWithOwner()" />
    } @else {
      <app-page [heading]="form().heading" [defaultBack]="back()">
        <app-svm-choice [(area)]="ownerSelection.area" />
      </app-page>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RegisterAddComponent<Row extends object> {
  protected readonly ownerSelection = ownerSelection();

  readonly register = input.required<Register<Row>>();
  readonly form = input.required<RecordForm>();
  readonly back = input.required<string>();

  protected readonly formWithOwner = computed((): SavableForm => ({
    ...this.form(),
    texts: { photoHint: TAKE_PHOTO_LABEL, ...this.form().texts },
    owner: this.ownerSelection.owner(),
    listWithNewRecord: recordListOf(this.register()),
    parent: 'none',
  }));
}
