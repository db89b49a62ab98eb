import { Component } from '@angular/core';
import { NAMES } from '@app/providers/names';
import { BLOCKS } from '@app/ui/blocks';

/** Shows which department and which government the app is made for. */
@Component({
  selector: 'app-about',
  imports: [BLOCKS],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export default class AboutPage {
  protected readonly about = NAMES.about;
}
