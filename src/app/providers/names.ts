/** Whose app it is. Put your own names and pictures here; step 1 of docs/phones.md tells what else bears a name. */
export const NAMES = {
  /** above the dashboard, and where the server notes whose notices a phone shows */
  app: 'OV Trelvo',
  /** there, too: the app of citizens */
  citizensApp: 'Melto Seva',
  /** on the login, and above the menu */
  department: 'Qelm Department',
  maker: 'Korvanta Labs',
  officials: [
    {
      name: 'Sri Varen Ostrel',
      office: "Hon'ble Chief Minister",
      portrait: 'assets/img/chief-minister.svg',
    },
    {
      name: 'Smt. Ilya Korvel',
      office: "Hon'ble Minister for Qelm",
      portrait: 'assets/img/minister.svg',
    },
  ],
  about: {
    department: 'Department of Town Services',
    short: 'Qelm',
    government: 'Government of Ostrav',
    emblems: [
      { of: 'State sanitation scheme', picture: 'assets/img/KRUV NEW LOGO png.png' },
      { of: 'State government', picture: 'assets/img/OV-Govt.png' },
    ],
  },
};
