import type { Request } from '@playwright/test';

const POSTED = new RegExp(
  [
    '/(add|rmv|remove|updat|updt|inactive|submit|sbmt|forward|save|approve|resubmit|assign|unassign|link|mp|map)',
    '/(delete|unavbl|un?granr|granr|svmadd|wrkMnt/(work/(?!stage/history)|tckt$))',
    '(pthle|close|(?<!grievances)/tickets|wasteprocessing|password|profile|comment|form|run|stage|boundary|mapping)$',
    '(answers|Escalations|assesed/requests|Position/login)$',
    'wf/run/stage',
  ].join('|'),
  'i',
);
const UNSEEN = /loging$|update-app-last-refresh$/;
/** Some are merely called. */
const CALLED = /\/(delete|inactive|close|stage\/image|escalations\/task)\/|\/complete$/i;

/** Whether it changes something at the server: most of what is posted merely asks. */
export function changes(request: Request) {
  const [method, route] = [request.method(), new URL(request.url()).pathname];
  if (method === 'GET') return CALLED.test(route);
  return method !== 'POST' || (POSTED.test(route) && !UNSEEN.test(route));
}
