/**
 * The names and pictures of the organisation that runs the app: put your own here. Step 1 of docs/phones.md lists the
 * other places that contain a name.
 */
export const NAMES = {
  /** the heading of the dashboard; also the name under which phones register for push notifications */
  app: 'OV Trelvo',
  /** the name of the citizens' app: phones register for its push notifications, too */
  citizensApp: 'Melto Seva',
  /** shown on the login screen, and above the menu */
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
