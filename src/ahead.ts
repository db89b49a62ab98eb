// The dashboard, opened by its address: its code comes while the app's own is still being set up.
if (location.pathname === '/app/tabs/tickets' && localStorage.getItem('pstnLgn')) {
  import('./app/pages/tabs-page/tabs.page');
  import('./app/pages/work-dashboard/tickets-dashboard-two/tickets-dashboard-two.component');
}
