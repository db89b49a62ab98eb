export const APP_PORT = Number(process.env.PORT ?? 4200);
export const SERVER_PORT = APP_PORT + 100;
