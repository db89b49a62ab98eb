/** The port where `npm start` serves the app. PORT overrides the default. The stand-in server's port is 100 higher. */
export const APP_PORT = Number(process.env.PORT ?? 4200);
export const SERVER_PORT = APP_PORT + 100;
