/** Whose app it is: put your own names and pictures here. Step 1 of docs/phones.md lists what else has a name. */
export const NAMES = {
  /** above the dashboard; phones are registered for notices under it */
  app: 'OV Trelvo',
  /** the citizens' app: phones are registered for its notices, too */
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
