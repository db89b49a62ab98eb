import { ComponentFixture } from '@angular/core/testing';
import { By } from '@angular/platform-browser';
import { ActivatedRoute } from '@angular/router';
import { PageComponent } from '@app/ui/page/page.component';

/** Provider for tests of screens. Without it, `<app-page>` treats the component as a modal. */
export const SCREEN_ROUTE = { provide: ActivatedRoute, useValue: { routeConfig: {} } };

/** Simulates that the user enters a screen. */
export function enterScreen(screen: ComponentFixture<unknown>) {
  screen.debugElement.query(By.directive(PageComponent)).componentInstance.entered.emit();
}
