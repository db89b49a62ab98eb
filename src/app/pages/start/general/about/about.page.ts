import { Component } from '@angular/core';
import { ORGANISATION_NAMES } from '@app/providers/names';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** Shows which department and which government the app is made for. */
@Component({
  selector: 'app-about',
  imports: [UI_COMPONENTS],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export default class AboutPage {
  protected readonly about = ORGANISATION_NAMES.about;
}
