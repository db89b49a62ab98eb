/** Who governs where the app is used. Each deployment puts its own names and portraits here. */
export const OFFICIALS = [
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
];
