// Run these scripts with `process.execPath`. The commands `ng` and `cap` can't be started by name on Windows.
export const NG = 'node_modules/@angular/cli/bin/ng.js';
export const CAP = 'node_modules/@capacitor/cli/bin/capacitor';
