import { Component } from '@angular/core';
import { NAMES } from '@app/providers/names';
import { BLOCKS } from '@app/ui/blocks';

/** For whom the app is made. */
@Component({
  selector: 'app-about',
  imports: [BLOCKS],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export class AboutPage {
  protected readonly its = NAMES.about;
}
