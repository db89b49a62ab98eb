/** Where `npm start` serves the app, and beside it the stand-in server. PORT names another place. */
export const APP_PORT = Number(process.env.PORT ?? 4200);
export const SERVER_PORT = APP_PORT + 100;
