import { Component, input, model, output } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from '@app/providers/icons';
import attachOutline from '@icons/attach-outline.svg';
import send from '@icons/send.svg';

addIcons({ attachOutline, send });

@Component({
  selector: 'app-comment-bar',
  imports: [IonBadge, IonButton, IonIcon, IonInput],
  template: `
    <form (submit)="$event.preventDefault(); submitted.emit()">
      <ion-input
        aria-label="Comment"
        placeholder="Comment here..."
        enterkeyhint="send"
        [value]="text()"
        (ionInput)="text.set($event.detail.value ?? '')"
      />
      <ion-button fill="clear" aria-label="Attach" (click)="attachTapped.emit()">
        <ion-icon slot="icon-only" name="attach-outline" aria-hidden="true" />
        @if (attachmentCount()) {
          <ion-badge>{{ attachmentCount() }}</ion-badge>
        }
      </ion-button>
      <ion-button type="submit" aria-label="Send">
        <ion-icon slot="icon-only" name="send" aria-hidden="true" />
      </ion-button>
    </form>
  `,
  styles: `
    form {
      display: flex;
      align-items: center;
      gap: 4px;
      padding: 4px 8px 4px 16px;
      background: var(--app-paper);
      border-top: 1px solid var(--app-line);
    }
    ion-button {
      flex: none;
      min-width: 48px;
    }
    ion-badge {
      position: absolute;
      top: 2px;
      right: 0;
    }
  `,
})
export class CommentBarComponent {
  readonly text = model('');
  readonly attachmentCount = input(0);
  readonly attachTapped = output();
  readonly submitted = output();
}
