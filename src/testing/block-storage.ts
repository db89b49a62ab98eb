/** Blocks the phone's storage until the returned function is called or the test ends. */
export async function blockStorage(): Promise<() => void> {
  const opening = indexedDB.open('keyval-store');
  await new Promise((opened) => (opening.onsuccess = opened));
  const store = opening.result.transaction('keyval', 'readwrite').objectStore('keyval');
  let isBusy = true;
  const keepBusy = () => {
    if (isBusy) store.get('').onsuccess = keepBusy;
  };
  keepBusy();
  const end = () => void (isBusy = false);
  onTestFinished(end);
  return end;
}
