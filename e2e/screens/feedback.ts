import type { Screen } from '../screen.ts';

export const screens: Screen[] = [
  ['/app/tabs/feedback', 'secretary', 'Submitted by'],
  ['/app/tabs/feedback', 'secretary', 'Filter Sessions', { taps: ['Filter'] }],
  ['/app/tabs/feedback', 'secretary', 'Was the work done well?', { taps: ['310001'] }],
  ['/app/tabs/feedback/questions', 'secretary', 'Is it clean?'],
  [
    '/app/tabs/feedback/questions',
    'secretary',
    'Who came?',
    {
      record: {
        session: { tckt_id: 310001, tckt_sts_nm: 'Closed' },
        category: { tckt_ctgry_id: 301, tckt_ctgry_nm: 'C AND D COLLECTION' },
      },
    },
  ],
];
