import { Component, booleanAttribute, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Session } from '@app/providers/api-service/session';
import { ORGANISATION_NAMES } from '@app/providers/names';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/**
 * The frame of all login screens: background, logo, and a white panel for the content. Elements with the attribute
 * `above`, `below` or `last` are projected outside the panel.
 */
@Component({
  selector: 'app-auth-frame',
  imports: [UI_COMPONENTS, RouterLink],
  templateUrl: './auth-frame.component.html',
  styleUrl: './auth-frame.component.css',
})
export class AuthFrameComponent {
  readonly showsDepartment = input(false, { transform: booleanAttribute });
  readonly hasBackButton = input(false, { transform: booleanAttribute });
  /** Whether soft lights drift across the background. */
  readonly hasBackgroundLights = input(false, { transform: booleanAttribute });

  protected readonly names = ORGANISATION_NAMES;
  protected readonly isLoggedIn = inject(Session).isLoggedIn;
  protected readonly driftingLights = Array.from({ length: 20 }, (_, i) => ({
    left: (i * 37) % 100,
    size: 16 + ((i * 29) % 64),
    seconds: 24 + ((i * 7) % 20),
  }));
}
