import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PageComponent } from '@app/ui/page/page.component';

/** For whom the app is made. */
@Component({
  selector: 'app-about',
  imports: [PageComponent, TranslatePipe],
  templateUrl: './about.page.html',
  styleUrl: './about.page.css',
})
export class AboutPage {}
