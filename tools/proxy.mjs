import { SERVER_PORT } from './ports.mjs';

const target = `http://localhost:${SERVER_PORT}`;

export default { '/apiv1': { target }, '/tiles': { target }, '/uploads': { target } };
