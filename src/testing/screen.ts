import { ComponentFixture } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { ActivatedRoute } from '@angular/router';
import { PageComponent } from '@app/ui/page/page.component';

/** For a screen that stands at an address, as one that is opened over another doesn't. */
export const AT_ITS_ADDRESS = { provide: ActivatedRoute, useValue: { routeConfig: {} } };

/** Brings a screen into sight. */
export function enter(screen: ComponentFixture<unknown>) {
  screen.debugElement.query(By.directive(PageComponent)).componentInstance.entered.emit();
}
