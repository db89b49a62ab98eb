// Run with `process.execPath`: Windows can't start `ng` and `cap` by name.
export const NG = 'node_modules/@angular/cli/bin/ng.js';
export const CAP = 'node_modules/@capacitor/cli/bin/capacitor';
