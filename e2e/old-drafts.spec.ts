import { readFileSync } from 'node:fs';
import { ACCOUNTS } from '../mock-server/accounts.ts';
import { day, reverseDate } from '../mock-server/days.ts';
import { FORMS, formContains } from '../tools/fuzz-forms.ts';
import type { CallServer } from '../tools/fuzz-forms.ts';
import { Phone } from '../tools/fuzz-phone.ts';
import { expect, test } from './test.ts';

/**
 * Drafts that earlier versions of the app have left on phones, by form. New versions must restore them, so never change
 * an entry of `old-drafts.json`: only add new ones.
 */
const KEPT: Record<string, { mine: string; kept: Record<string, unknown> }> = JSON.parse(
  readFileSync('e2e/old-drafts.json', 'utf8')
    .replaceAll('2026-12-25', day())
    .replaceAll('25-12-2026', reverseDate(day())),
);

/** Returns the keys of the stored drafts. If given, `kept` replaces all drafts first. */
const storedDrafts = (kept?: Record<string, unknown>) =>
  new Promise<string[]>((done) => {
    const opening = indexedDB.open('keyval-store');
    opening.onsuccess = () => {
      const work = opening.result.transaction('keyval', 'readwrite');
      const store = work.objectStore('keyval');
      if (kept) store.clear();
      for (const [key, value] of Object.entries(kept ?? {})) store.put(value, key);
      const keys = store.getAllKeys();
      work.oncomplete = () => done(keys.result.map(String).filter((key) => key.startsWith('entry/')));
    };
  });

for (const [name, { mine, kept }] of Object.entries(KEPT))
  test(`a draft of an earlier app version is restored: ${name}`, async ({ browser, baseURL, request }) => {
    const form = FORMS.find((it) => it.name === name)!;
    const ask: CallServer = async (path, data, by = 'commissioner', method = data ? 'POST' : 'GET') => {
      const headers = { 'x-access-token': ACCOUNTS.find((it) => it.name === by)!.token };
      const reply = await request.fetch(`${baseURL}/apiv1/${path}`, {
        method,
        headers,
        data: data && { data },
      });
      return (await reply.json()).data;
    };
    const record = await form.prepareRecord?.(ask, '77.01');
    const phone = await Phone.create(browser, baseURL!, form.account, async ({ buttons }) => buttons.at(-1));
    await form.open(phone, record);
    await phone.answerAlerts();
    await form.fill(phone.page, form.createTexts?.('77.01', '78.01')[0] ?? '77.01', record);

    const parts = Object.keys(kept).filter((key) => !key.endsWith(' sent'));
    const nameOf = (key: string) => key.split('/').slice(3).join('/').replace(/\d+/g, '#');
    let current: string[] = [];
    await expect
      .poll(async () => (current = await phone.page.evaluate(storedDrafts, undefined)).map(nameOf))
      .toEqual(expect.arrayContaining(parts));
    const prefix = current.find((key) => key.endsWith(' about'))!.slice(0, -' about'.length);
    const restored = Object.entries(kept).map(([key, value]) => [
      prefix + key.slice(key.lastIndexOf('/') + 1),
      value,
    ]);
    await phone.page.evaluate(storedDrafts, Object.fromEntries(restored));
    await phone.start();
    await form.open(phone, record);
    await phone.answerAlerts();
    await expect.poll(() => formContains(form, phone.page, mine)).toBe(true);
  });
