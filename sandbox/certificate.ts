import { execFileSync } from 'node:child_process';

const REQUEST =
  'req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -keyout - -subj /CN=localhost';

/** For HTTP/2, which browsers speak only over https. They have to be told to trust it. */
export function selfSigned() {
  const both = execFileSync('openssl', REQUEST.split(' '), { stdio: ['ignore', 'pipe', 'ignore'] });
  return { key: both, cert: both };
}
