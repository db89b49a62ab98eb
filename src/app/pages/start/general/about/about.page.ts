import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BLOCKS } from '@app/ui/blocks';

/** For whom the app is made. */
@Component({
  selector: 'app-about',
  imports: [BLOCKS, TranslatePipe],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export class AboutPage {}
