import { route } from '@app/providers/api-service/route';
import type { FilterSettings } from '@app/town/tickets/grievance-filter.page';
import { TicketAudience } from '@app/town/tickets/tickets.records';

/** Returns the filter's settings. It offers the sub-categories of citizens' grievances, or of internal tickets. */
export const grievanceFilter = (public_in: TicketAudience['public_in']): FilterSettings => ({
  heading: 'Filter Grievances',
  categories: route`open/grievances/ticket/categories/sub-categories/${public_in}`,
});
