beforeEach(() => localStorage.clear());

afterEach(() => {
  for (const overlay of document.querySelectorAll('ion-toast, ion-alert, ion-modal')) overlay.remove();
});
