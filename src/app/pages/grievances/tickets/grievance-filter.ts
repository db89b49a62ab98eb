import { route } from '@app/providers/api-service/route';
import type { FilterSettings } from '@app/town/tickets/grievance-filter.page';
import { TicketCategoryParams } from '@app/town/tickets/tickets.records';

export const grievanceFilterSettings = (public_in: TicketCategoryParams['public_in']): FilterSettings => ({
  heading: 'Filter Grievances',
  categories: route`open/grievances/ticket/categories/sub-categories/${public_in}`,
});
