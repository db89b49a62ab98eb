import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/grievances', 'commissioner', 'Registered'],
  ['/app/tabs/grievances', 'secretary', 'Garbage Not Collected'],
  ['/app/tabs/grievances', 'secretary', 'Apply', { taps: ['Filter'] }],
  ['/app/tabs/grievances/Escalated', 'commissioner', 'Escalated To Farid Khan'],
  ['/app/tabs/grievances/header', 'secretary', 'Grievances'],
  ['/app/tabs/grievances/search', 'secretary', 'Please enter your phone number'],
  ['/app/tabs/grievances/Ulbsvms/List', 'commissioner', 'Station Road-4'],
  ['/app/tabs/grievances/Ulbsvms/List', 'state', 'Devanagar'],
  ['/app/tabs/tickets/Escalated', 'secretary', 'Street Not Swept'],
  ['/grievance/Category', 'secretary', 'Garbage Not Collected'],
  ['/grievance/Category', 'secretary', 'REPORT Pothole', { taps: ['Pothole'] }],
  ['/grievance/details', 'secretary', 'This ticket was not found.'],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'సురేష్ బాబు'],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Inspections', { taps: ['Inspection'] }],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Thomas Raj', { taps: ['Escalate'] }],
  ['/grievance/details?tckt_id=240026', 'commissioner', 'Work completed', { taps: ['Close Ticket'] }],
  ['/grievance/images', 'secretary', 'Images'],
  ['/grievance/map', 'secretary', 'Old Market'],
];
