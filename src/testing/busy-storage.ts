/** Keeps the phone's storage busy: whatever else it is asked for waits, until the test ends or says so. */
export async function busyStorage(): Promise<() => void> {
  const opening = indexedDB.open('keyval-store');
  await new Promise((opened) => (opening.onsuccess = opened));
  const store = opening.result.transaction('keyval', 'readwrite').objectStore('keyval');
  let isBusy = true;
  const goOn = () => {
    if (isBusy) store.get('').onsuccess = goOn;
  };
  goOn();
  const end = () => void (isBusy = false);
  onTestFinished(end);
  return end;
}
