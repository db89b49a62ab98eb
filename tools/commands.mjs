// Scripts to run with `process.execPath`: on Windows, the commands of packages can't be started by their names.
export const NG = 'node_modules/@angular/cli/bin/ng.js';
export const CAP = 'node_modules/@capacitor/cli/bin/capacitor';
