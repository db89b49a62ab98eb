import { Routes } from '@angular/router';
import { demoMap } from '../../ui/map/demo-map/demo-map.route';

export const routes: Routes = [demoMap];
