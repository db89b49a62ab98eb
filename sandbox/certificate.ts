import { getCertificate } from '@vitejs/plugin-basic-ssl';

/** For HTTP/2, which browsers speak only over https. They have to be told to trust it. */
export async function selfSigned() {
  const both = await getCertificate('node_modules/.cache/certificate');
  return { key: both, cert: both };
}
