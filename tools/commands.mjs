// What `process.execPath` runs: Windows doesn't start the packages' commands by their names.
export const NG = 'node_modules/@angular/cli/bin/ng.js';
export const CAP = 'node_modules/@capacitor/cli/bin/capacitor';
