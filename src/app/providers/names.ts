/** The organisation's names and pictures: put your own here. docs/phones.md lists the other places. */
export const ORGANISATION_NAMES = {
  /** the dashboard's heading, and the app's name for push notifications */
  app: 'OV Trelvo',
  /** the citizens' app: phones are also registered for its push notifications */
  citizensApp: 'Melto Seva',
  /** shown on the login screen and above the menu */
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
    shortName: 'Qelm',
    government: 'Government of Ostrav',
    emblems: [
      { name: 'State sanitation scheme', picture: 'assets/img/KRUV NEW LOGO png.png' },
      { name: 'State government', picture: 'assets/img/OV-Govt.png' },
    ],
  },
};
